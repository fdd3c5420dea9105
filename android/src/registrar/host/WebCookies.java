package registrar.host;

import org.json.JSONArray;
import org.json.JSONObject;

/**
 * The cookies of the embedded web pages. All open pages share them. They are deleted when the last page closes,
 * because another user may sign in next.
 */
public final class WebCookies {
  /** The cookies of the device's web views. */
  public interface Store {
    /** The cookie has the format of a `Set-Cookie` header. */
    void set(String url, String cookie);

    void deleteAll(Runnable then);
  }

  private final Store store;
  private int openPages;

  public WebCookies(Store store) {
    this.store = store;
  }

  /** Adds the cookies of a new page, and then calls `ready`. */
  public void open(JSONArray cookies, Runnable ready) {
    Runnable add = () -> {
      for (int i = 0; i < cookies.length(); i++) {
        JSONObject cookie = cookies.optJSONObject(i);
        store.set(cookie.optString("url"), cookie.optString("cookie"));
      }
      ready.run();
    };
    // If the app was killed, the cookies of its last pages are still stored.
    if (++openPages == 1) store.deleteAll(add);
    else add.run();
  }

  public void close() {
    if (--openPages == 0) store.deleteAll(() -> {});
  }
}
