package registrar.host;

import java.util.Collections;
import java.util.HashMap;
import java.util.Map;

/** The web app's files in the package, at an origin that leads nowhere on the web. */
public final class Site {
  public static final String HOST = "appassets.androidplatform.net";
  public static final String START = "https://" + HOST + "/";

  /** No script but the app's own runs beside the bridge, and no frame. */
  private static final String POLICY =
      String.join("; ", "default-src 'self'", "style-src 'self' 'unsafe-inline'",
          "img-src 'self' data: blob: https: http:", "media-src 'self' data: blob:", "frame-src 'none'",
          "object-src 'none'", "base-uri 'none'", "form-action 'none'");

  public static final Map<String, String> HEADERS = headers();

  private Site() {
  }

  private static Map<String, String> headers() {
    Map<String, String> headers = new HashMap<>();
    headers.put("Content-Security-Policy", POLICY);
    headers.put("Cache-Control", "no-store");
    return Collections.unmodifiableMap(headers);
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
