package registrar.phone;

import android.app.Activity;
import android.net.Uri;
import android.os.SystemClock;
import android.webkit.PermissionRequest;
import android.webkit.RenderProcessGoneDetail;
import android.webkit.ValueCallback;
import android.webkit.WebChromeClient;
import android.webkit.WebResourceRequest;
import android.webkit.WebResourceResponse;
import android.webkit.WebView;
import android.webkit.WebViewClient;
import java.io.ByteArrayInputStream;
import java.io.IOException;
import java.io.InputStream;
import java.util.Map;
import java.util.function.Consumer;
import org.json.JSONObject;
import registrar.host.ApiPage;
import registrar.host.Bridge;
import registrar.host.Site;

/** Serves the web app from the package. The web view can't open any other site, except in frames. */
final class OwnPage extends WebViewClient {
  private static final long MINUTE_MS = 60_000;
  /**
   * How often the render process has ended in the foreground, each time within a minute after the last time.
   */
  private static int ends;
  private static long lastEnd;

  private final Activity activity;
  private final Bridge bridge;
  private final Runnable shown;
  private final Consumer<String> visited;
  private final JSONObject settings;
  private final Map<String, String> headers;

  /**
   * `shown` runs when a page becomes visible. `visited` gets the address of each page that the user opens in
   * the app.
   */
  OwnPage(Activity activity, Bridge bridge, Runnable shown, Consumer<String> visited) {
    this.activity = activity;
    this.bridge = bridge;
    this.shown = shown;
    this.visited = visited;
    settings = PhoneCalls.settings(activity);
    headers = Site.headers(settings);
  }

  @Override
  public WebResourceResponse shouldInterceptRequest(WebView view, WebResourceRequest request) {
    if (!Site.HOST.equals(request.getUrl().getHost())) {
      byte[] page = ApiPage.at(settings, request.getUrl().toString());
      return page == null ? null
                          : new WebResourceResponse("text/html", "utf-8", new ByteArrayInputStream(page));
    }
    // Ends the bridge of the old page before any script of the new page runs.
    if (request.isForMainFrame()) bridge.leave();
    String asset = Site.asset(request.getUrl().getPath());
    int status = 200;
    InputStream content;
    try {
      content = activity.getAssets().open(asset);
    } catch (IOException e) {
      status = 404;
      content = new ByteArrayInputStream(new byte[0]);
    }
    String type = Site.type(asset);
    String encoding = type.startsWith("text/") ? "utf-8" : null;
    String reason = status == 200 ? "OK" : "Not Found";
    return new WebResourceResponse(type, encoding, status, reason, headers, content);
  }

  /** Blocks links to other sites. The app opens them through the host. */
  @Override
  public boolean shouldOverrideUrlLoading(WebView view, WebResourceRequest request) {
    return !Site.HOST.equals(request.getUrl().getHost());
  }

  @Override
  public void onPageCommitVisible(WebView view, String url) {
    shown.run();
  }

  /**
   * Also called after each navigation within the app. The address is saved here, because it can't be read
   * from the web view after its render process has ended.
   */
  @Override
  public void doUpdateVisitedHistory(WebView view, String url, boolean again) {
    visited.accept(Uri.parse(url).getEncodedFragment());
  }

  /**
   * Called when the render process has ended, usually because there was too little memory. The app opens its
   * last page again. If this page ends the process, too, the app opens the home page, and then closes.
   */
  @Override
  public boolean onRenderProcessGone(WebView view, RenderProcessGoneDetail detail) {
    long now = SystemClock.elapsedRealtime();
    // In the background, the system ends the process to free memory, whatever the page does.
    if (!view.isShown()) ends = 0;
    else ends = now - lastEnd < MINUTE_MS ? ends + 1 : 1;
    lastEnd = now;
    if (ends == 2) visited.accept(null);
    if (ends <= 2) activity.recreate();
    else activity.finish();
    return true;
  }

  static final class Chrome extends WebChromeClient {
    private final Pickers pickers;

    Chrome(Pickers pickers) {
      this.pickers = pickers;
    }

    /**
     * Grants the camera and the microphone to the page. The app has asked the user before. Without the
     * system's permission, the page still gets no access.
     */
    @Override
    public void onPermissionRequest(PermissionRequest request) {
      request.grant(request.getResources());
    }

    @Override
    public boolean onShowFileChooser(WebView view, ValueCallback<Uri[]> take, FileChooserParams choice) {
      pickers.choose(choice, take);
      return true;
    }
  }
}
