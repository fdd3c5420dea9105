package registrar.phone;

import android.webkit.CookieManager;
import org.json.JSONArray;
import org.json.JSONObject;

/**
 * The cookies of the embedded web pages. All open pages share them. They are deleted when the last page closes,
 * because another user may sign in next.
 */
final class WebCookies {
  private int openPages;

  /** Adds the cookies of a new page, and then calls `ready`. */
  void open(JSONArray cookies, Runnable ready) {
    Runnable add = () -> {
      for (int i = 0; i < cookies.length(); i++) {
        JSONObject cookie = cookies.optJSONObject(i);
        CookieManager.getInstance().setCookie(cookie.optString("url"), cookie.optString("cookie"));
      }
      ready.run();
    };
    // If the app was killed, the cookies of its last pages are still stored.
    if (++openPages == 1) CookieManager.getInstance().removeAllCookies(none -> add.run());
    else add.run();
  }

  void close() {
    if (--openPages == 0) CookieManager.getInstance().removeAllCookies(null);
  }
}
