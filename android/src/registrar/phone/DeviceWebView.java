package registrar.phone;

import android.app.Activity;
import android.app.AlertDialog;
import android.content.pm.PackageInfo;
import android.webkit.WebView;
import java.util.regex.Matcher;
import java.util.regex.Pattern;

/**
 * Opens the system's web view. If it is missing or too old, the app can't be shown, and a message says why.
 */
final class DeviceWebView {
  /**
   * The oldest Chromium version that the app supports. Every web view names its Chromium version in the user
   * agent.
   */
  private static final int OLDEST = 74;

  private DeviceWebView() {
  }

  /** Returns null if the app can't be shown. A message then tells the user what to do, and the app closes. */
  static WebView open(Activity activity) {
    WebView view;
    try {
      view = new WebView(activity);
    } catch (RuntimeException renewed) {
      excuse(activity, "系统正在更新“Android System WebView”，暂时无法显示本应用。请稍后重新打开。");
      return null;
    }
    Matcher version = Pattern.compile("Chrome/(\\d+)").matcher(view.getSettings().getUserAgentString());
    if (!version.find() || Integer.parseInt(version.group(1)) >= OLDEST) return view;
    PackageInfo own = WebView.getCurrentWebViewPackage();
    String name = "Android System WebView";
    if (own != null) name = own.applicationInfo.loadLabel(activity.getPackageManager()).toString();
    excuse(activity,
        "“" + name + "”版本过低，无法显示本应用。请在应用商店更新它，或更新手机系统，再重新打开。");
    view.destroy();
    return null;
  }

  private static void excuse(Activity activity, String why) {
    new AlertDialog.Builder(activity)
        .setMessage(why)
        .setOnDismissListener(dialog -> activity.finish())
        .show();
  }
}
