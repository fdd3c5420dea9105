package registrar.phone;

import android.content.ContentResolver;
import android.content.Context;
import android.net.ConnectivityManager;
import android.net.Network;
import android.net.NetworkCapabilities;
import android.os.Build;
import android.provider.Settings;
import org.json.JSONArray;
import registrar.host.Json;

/** Information about the device. */
final class Device {
  private static final int[] TRANSPORTS = {NetworkCapabilities.TRANSPORT_BLUETOOTH,
      NetworkCapabilities.TRANSPORT_WIFI, NetworkCapabilities.TRANSPORT_ETHERNET,
      NetworkCapabilities.TRANSPORT_CELLULAR, NetworkCapabilities.TRANSPORT_VPN,
      NetworkCapabilities.TRANSPORT_SATELLITE};
  private static final String[] KINDS = {"bluetooth", "wifi", "ethernet", "mobile", "vpn", "satellite"};

  private Device() {
  }

  static Object describe(Context context) {
    ContentResolver settings = context.getContentResolver();
    String name = Settings.Global.getString(settings, Settings.Global.DEVICE_NAME);
    boolean emulated = Build.HARDWARE.equals("ranchu") || Build.HARDWARE.equals("goldfish");
    return Json.of("release", Build.VERSION.RELEASE, "sdk", Build.VERSION.SDK_INT, "brand", Build.BRAND, "id",
        Build.ID, "manufacturer", Build.MANUFACTURER, "model", Build.MODEL, "name",
        name == null ? Build.MODEL : name, "isPhysical", !emulated);
  }

  static Object androidId(Context context) {
    return Json.text(Settings.Secure.getString(context.getContentResolver(), Settings.Secure.ANDROID_ID));
  }

  static Object connections(Context context) {
    ConnectivityManager connectivity = context.getSystemService(ConnectivityManager.class);
    Network network = connectivity.getActiveNetwork();
    NetworkCapabilities ways = network == null ? null : connectivity.getNetworkCapabilities(network);
    JSONArray kinds = new JSONArray();
    if (ways == null) return kinds.put("none");
    for (int i = 0; i < KINDS.length; i++)
      if (ways.hasTransport(TRANSPORTS[i])) kinds.put(KINDS[i]);
    return kinds.length() > 0 ? kinds : kinds.put("other");
  }
}
