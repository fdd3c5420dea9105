package registrar.host;

import java.util.HashMap;
import java.util.Map;
import okhttp3.HttpUrl;
import org.json.JSONObject;

/**
 * Serves the files of the web app from the package. `HOST` is a name that Android reserves for this purpose,
 * and no server uses it.
 */
public final class Site {
  public static final String HOST = "appassets.androidplatform.net";
  public static final String START = "https://" + HOST + "/";

  private Site() {
  }

  /**
   * The HTTP headers of the app's page. They only allow scripts of the app itself, because any script in the
   * page could use the bridge. Only pages of the API's server can be shown in frames: see `ApiPage`. The
   * scanner needs WebAssembly.
   */
  public static Map<String, String> headers(JSONObject settings) {
    Map<String, String> headers = new HashMap<>();
    headers.put("Content-Security-Policy",
        String.join("; ", "default-src 'self'", "script-src 'self' 'wasm-unsafe-eval'",
            "style-src 'self' 'unsafe-inline'",
            "img-src 'self' data: blob: https: http:", "media-src 'self' data: blob:",
            "frame-src " + api(settings), "frame-ancestors 'none'", "object-src 'none'",
            "base-uri 'none'", "form-action 'none'"));
    headers.put("Cache-Control", "no-store");
    // The address of the page contains the key to the bridge, so it must not be sent to other sites.
    headers.put("Referrer-Policy", "no-referrer");
    return headers;
  }

  private static String api(JSONObject settings) {
    HttpUrl address = HttpUrl.parse(settings.optString("API_URL"));
    return address == null ? "'none'" : address.resolve("/").toString();
  }

  /** Returns the path in the package's assets for a path of the site. */
  public static String asset(String path) {
    return "www" + (path.endsWith("/") ? path + "index.html" : path);
  }

  public static String type(String asset) {
    String ending = asset.substring(asset.lastIndexOf('.') + 1);
    switch (ending) {
      case "html":
      case "css":
        return "text/" + ending;
      case "js":
        return "text/javascript";
      case "svg":
        return "image/svg+xml";
      case "png":
      case "webp":
        return "image/" + ending;
      case "woff2":
        return "font/woff2";
      case "wasm":
        return "application/wasm";
      case "mp3":
        return "audio/mpeg";
      default:
        return "application/octet-stream";
    }
  }
}
