package registrar.phone;

import android.app.Activity;
import android.content.Intent;
import android.content.pm.PackageManager;
import android.net.Uri;
import android.os.Build;
import android.provider.Settings;

/** Opens other apps on the device. */
final class Apps {
  private static final String QQ = "com.tencent.mobileqq";
  private static final String WECHAT = "com.tencent.mm";

  private final Activity activity;

  Apps(Activity activity) {
    this.activity = activity;
  }

  boolean open(String url, String mode) {
    Intent intent = new Intent(Intent.ACTION_VIEW, Uri.parse(url)).addCategory(Intent.CATEGORY_BROWSABLE);
    if (mode.equals("externalNonBrowserApplication") && Build.VERSION.SDK_INT >= 30)
      intent.addFlags(Intent.FLAG_ACTIVITY_REQUIRE_NON_BROWSER);
    return start(intent);
  }

  boolean share(String text) {
    Intent intent = new Intent(Intent.ACTION_SEND).setType("text/plain").putExtra(Intent.EXTRA_TEXT, text);
    return start(Intent.createChooser(intent, null));
  }

  boolean openSettings(String action) {
    Intent intent = new Intent(action);
    if (action.equals(Settings.ACTION_APPLICATION_DETAILS_SETTINGS))
      intent.setData(Uri.fromParts("package", activity.getPackageName(), null));
    if (start(intent)) return true;
    // Some devices, such as old ones, have no separate screen for adding fingerprints. On these devices, the
    // user adds fingerprints in the security settings.
    return action.equals(Settings.ACTION_BIOMETRIC_ENROLL)
        && start(new Intent(Settings.ACTION_SECURITY_SETTINGS));
  }

  boolean hasQq() {
    return activity.getPackageManager().getLaunchIntentForPackage(QQ) != null;
  }

  boolean openWechatScanner() {
    PackageManager packages = activity.getPackageManager();
    Intent intent = packages.getLaunchIntentForPackage(WECHAT);
    // WeChat's own shortcut to its scanner uses the same value.
    return intent != null && start(intent.putExtra("LauncherUI.From.Scaner.Shortcut", true));
  }

  /** Returns false if no app can open the intent, or if Android doesn't allow this app to open it. */
  private boolean start(Intent intent) {
    try {
      activity.startActivity(intent);
      return true;
    } catch (RuntimeException e) {
      return false;
    }
  }
}
