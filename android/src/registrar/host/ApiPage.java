package registrar.host;

import java.nio.charset.StandardCharsets;
import okhttp3.HttpUrl;
import org.json.JSONObject;

/**
 * A page for an iframe of the app. It has an address on the server of the API, so that it can read the replies
 * of the API. The web view gets this page from the app, and everything else from the server.
 */
public final class ApiPage {
  private static final String NAME = "app_page.html";
  /** Shared by all activities, because Android can start a new one before the old one has stopped. */
  private static volatile byte[] html = {};

  private ApiPage() {
  }

  /** Returns the address of the page. */
  static String show(JSONObject settings, String page) {
    html = page.getBytes(StandardCharsets.UTF_8);
    return settings.optString("API_URL") + NAME;
  }

  /** Returns the page, or null if this isn't its address. The query doesn't count: the page may change it. */
  public static byte[] at(JSONObject settings, String url) {
    HttpUrl own = HttpUrl.parse(settings.optString("API_URL") + NAME);
    return own != null && own.equals(HttpUrl.parse(url.split("[?#]", 2)[0])) ? html : null;
  }
}
