package registrar.phone;

import android.app.Activity;
import android.app.AlertDialog;
import android.content.pm.PackageInfo;
import android.webkit.WebView;
import java.util.regex.Matcher;
import java.util.regex.Pattern;

/** A web view that is too old shows nothing of the app, and doesn't say why. */
final class OldWebView {
  /** What the app is built for. All web views tell the version of Chromium in them. */
  private static final int OLDEST = 111;

  private OldWebView() {
  }

  /** Whether it is one; the user hears what to update, and the app ends. */
  static boolean ends(Activity activity, WebView page) {
    Matcher version = Pattern.compile("Chrome/(\\d+)").matcher(page.getSettings().getUserAgentString());
    if (!version.find() || Integer.parseInt(version.group(1)) >= OLDEST) return false;
    PackageInfo view = WebView.getCurrentWebViewPackage();
    String name = "Android System WebView";
    if (view != null) name = view.applicationInfo.loadLabel(activity.getPackageManager()).toString();
    new AlertDialog.Builder(activity)
        .setMessage(
            "“" + name + "”版本过低，无法显示本应用。请在应用商店更新它，或更新手机系统，再重新打开。")
        .setOnDismissListener(dialog -> activity.finish())
        .show();
    return true;
  }
}
