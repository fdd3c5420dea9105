package registrar.host;

import java.util.HashMap;
import java.util.Map;
import org.json.JSONObject;

/** The web app's files in the package, at an origin that leads nowhere on the web. */
public final class Site {
  public static final String HOST = "appassets.androidplatform.net";
  public static final String START = "https://" + HOST + "/";

  private Site() {
  }

  /** No script but the app's own runs beside the bridge. The only frame is the deployment's own captcha. */
  public static Map<String, String> headers(JSONObject settings) {
    Map<String, String> headers = new HashMap<>();
    headers.put("Content-Security-Policy",
        String.join("; ", "default-src 'self'", "style-src 'self' 'unsafe-inline'",
            "img-src 'self' data: blob: https: http:", "media-src 'self' data: blob:",
            "frame-src " + captcha(settings), "frame-ancestors 'none'", "object-src 'none'",
            "base-uri 'none'", "form-action 'none'"));
    headers.put("Cache-Control", "no-store");
    // The page's address holds the key to the bridge.
    headers.put("Referrer-Policy", "no-referrer");
    return headers;
  }

  private static String captcha(JSONObject settings) {
    try {
      return Address.of(settings.optString("CAPTCHA_PAGE")).origin();
    } catch (Fault none) {
      return "'none'";
    }
  }

  /** Where a path of the site lies among the package's assets. */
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
      case "mp3":
        return "audio/mpeg";
      default:
        return "application/octet-stream";
    }
  }
}
