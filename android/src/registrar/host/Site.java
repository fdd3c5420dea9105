package registrar.host;

import java.util.Collections;
import java.util.HashMap;
import java.util.Map;

/** The web app's files in the package, at an origin that is kept for such pages and leads nowhere on the web. */
public final class Site {
  public static final String HOST = "appassets.androidplatform.net";
  public static final String START = "https://" + HOST + "/";

  /** No script but the app's own runs beside the bridge, and no frame. */
  private static final String POLICY =
      "default-src 'self'; style-src 'self' 'unsafe-inline'; img-src 'self' data: blob: https: http:; "
          + "media-src 'self' data: blob:; frame-src 'none'; object-src 'none'; base-uri 'none'; form-action 'none'";

  public static final Map<String, String> HEADERS;
  private static final Map<String, String> TYPES = new HashMap<>();

  static {
    Map<String, String> headers = new HashMap<>();
    headers.put("Content-Security-Policy", POLICY);
    headers.put("Cache-Control", "no-store");
    HEADERS = Collections.unmodifiableMap(headers);

    String[] types = {
      "html", "text/html", "js", "text/javascript", "css", "text/css", "json", "application/json",
      "svg", "image/svg+xml", "png", "image/png", "jpg", "image/jpeg", "webp", "image/webp",
      "woff2", "font/woff2", "wasm", "application/wasm", "mp3", "audio/mpeg", "md", "text/markdown"
    };
    for (int i = 0; i < types.length; i += 2) TYPES.put(types[i], types[i + 1]);
  }

  private Site() {}

  /** Where a path of the site lies among the package's assets. */
  public static String asset(String path) {
    return "www" + (path.endsWith("/") ? path + "index.html" : path);
  }

  public static String type(String asset) {
    String type = TYPES.get(asset.substring(asset.lastIndexOf('.') + 1));
    return type == null ? "application/octet-stream" : type;
  }
}
