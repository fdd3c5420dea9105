package registrar.phone;

import android.annotation.SuppressLint;
import android.content.Context;
import android.net.Uri;
import android.net.http.SslError;
import android.os.Build;
import android.util.SparseArray;
import android.webkit.CookieManager;
import android.webkit.JavascriptInterface;
import android.webkit.PermissionRequest;
import android.webkit.RenderProcessGoneDetail;
import android.webkit.SslErrorHandler;
import android.webkit.ValueCallback;
import android.webkit.WebChromeClient;
import android.webkit.WebResourceError;
import android.webkit.WebResourceRequest;
import android.webkit.WebResourceResponse;
import android.webkit.WebSettings;
import android.webkit.WebView;
import android.webkit.WebViewClient;
import java.util.ArrayList;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import java.util.UUID;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.ConcurrentHashMap;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;
import org.json.JSONTokener;
import registrar.host.Bridge;
import registrar.host.Fault;
import registrar.host.Json;

/** An embedded web page. The app decides which links it may open and which permissions it gets. */
final class WebPage {
  private static final String[] RESOURCES = {
      PermissionRequest.RESOURCE_VIDEO_CAPTURE, PermissionRequest.RESOURCE_AUDIO_CAPTURE};
  private static final String[] DEVICES = {"camera", "microphone"};

  final WebView view;
  private final int number;
  private final Bridge bridge;
  private final Pickers pickers;
  /**
   * The origins of the loaded pages by their keys. Each page gets a random key, which other pages don't know.
   */
  private final Map<String, String> origins = new ConcurrentHashMap<>();
  private final SparseArray<PermissionRequest> questions = new SparseArray<>();

  WebPage(Context context, int number, Bridge bridge, Pickers pickers) {
    this.number = number;
    this.bridge = bridge;
    this.pickers = pickers;
    view = new WebView(context);
    WebSettings settings = setUp(view);
    settings.setCacheMode(WebSettings.LOAD_NO_CACHE);
    settings.setGeolocationEnabled(false);
    settings.setUseWideViewPort(true);
    settings.setLoadWithOverviewMode(true);
    view.setHorizontalScrollBarEnabled(false);
    view.setWebViewClient(new Client());
    view.setWebChromeClient(new Chrome());
    view.setDownloadListener((url, agent, disposition, type, length) -> tell("web-download", "url", url));
    view.addJavascriptInterface(new AppPort(), "appPort");
  }

  /** Sets the options that all web views of the app share. */
  @SuppressLint("SetJavaScriptEnabled")
  static WebSettings setUp(WebView view) {
    WebSettings settings = view.getSettings();
    settings.setJavaScriptEnabled(true);
    settings.setDomStorageEnabled(true);
    // Ignores the system's font size.
    settings.setTextZoom(100);
    settings.setMediaPlaybackRequiresUserGesture(false);
    settings.setAllowFileAccess(false);
    settings.setAllowContentAccess(false);
    // Allows pictures over http in an https page, but no scripts.
    settings.setMixedContentMode(WebSettings.MIXED_CONTENT_COMPATIBILITY_MODE);
    // Some phones darken all web pages at night. Newer web views only look at the app's theme.
    if (Build.VERSION.SDK_INT >= 29) settings.setForceDark(WebSettings.FORCE_DARK_OFF);
    return settings;
  }

  private void tell(String type, Object... namesAndValues) {
    Object[] all = new Object[namesAndValues.length + 2];
    all[0] = "web";
    all[1] = number;
    System.arraycopy(namesAndValues, 0, all, 2, namesAndValues.length);
    bridge.tell(type, all);
  }

  Object load(JSONObject page) throws Fault, JSONException {
    // The registrar's pages contain frames of other sites, such as the customer service. These frames need
    // their own cookies. HTML without an address belongs to no site: all its cookies are third-party cookies.
    // It must not get any, because all web views share the cookies of the session.
    CookieManager.getInstance().setAcceptThirdPartyCookies(view, !page.has("html"));
    if (page.has("html")) {
      view.loadDataWithBaseURL("about:blank", page.getString("html"), "text/html", "utf-8", null);
      return null;
    }
    String url = page.getString("url");
    if (!isOfTheWeb(Uri.parse(url))) throw new Fault("refused", "no address of the web: " + url);
    Map<String, String> headers = new HashMap<>();
    JSONArray pairs = page.getJSONArray("headers");
    for (int i = 0; i < pairs.length(); i++)
      headers.put(pairs.getJSONArray(i).getString(0), pairs.getJSONArray(i).getString(1));
    view.loadUrl(url, headers);
    return null;
  }

  private static boolean isOfTheWeb(Uri url) {
    return "https".equalsIgnoreCase(url.getScheme()) || "http".equalsIgnoreCase(url.getScheme());
  }

  Object run(String script) {
    CompletableFuture<Object> answer = new CompletableFuture<>();
    view.evaluateJavascript(script, json -> answer.complete(valueOf(json)));
    return answer;
  }

  private static Object valueOf(String json) {
    try {
      return new JSONTokener(json).nextValue();
    } catch (JSONException e) {
      return null;
    }
  }

  Object allow(JSONObject answer) throws JSONException {
    int question = answer.getInt("question");
    JSONArray devices = answer.getJSONArray("devices");
    PermissionRequest request = questions.get(question);
    questions.remove(question);
    List<String> granted = new ArrayList<>();
    for (int i = 0; i < devices.length(); i++)
      granted.add(RESOURCES[devices.getString(i).equals("camera") ? 0 : 1]);
    if (request == null) return null;
    if (granted.isEmpty()) request.deny();
    else request.grant(granted.toArray(new String[0]));
    return null;
  }

  /**
   * The object that a page uses to send messages to the app. It exists in every frame, and Android doesn't
   * say which frame calls it. So the main page sends a key, which belongs to its origin.
   */
  private final class AppPort {
    @JavascriptInterface
    public void postMessage(String text) {
      postMessage(text, "");
    }

    @JavascriptInterface
    public void postMessage(String text, String key) {
      String origin = origins.get(key);
      tell("web-message", "origin", origin == null ? "null" : origin, "text", text);
    }
  }

  /**
   * Asks the page for its address. The address that Android reports can be wrong: if the app doesn't follow a
   * link, `onPageFinished` is called with the address of the link.
   */
  private void loaded() {
    String key = UUID.randomUUID().toString();
    String script = "((port) => {"
        + ("const postMessage = (text) => port.postMessage(String(text), '" + key + "');")
        + "if (!port.isKnown) window.appPort = { postMessage, isKnown: true };"
        + "return [location.origin, location.href];"
        + "})(appPort)";
    view.evaluateJavascript(script, answer -> {
      if (!(valueOf(answer) instanceof JSONArray)) return;
      JSONArray place = (JSONArray) valueOf(answer);
      origins.put(key, place.optString(0));
      tell("web-loaded", "url", place.optString(1), "canGoBack", view.canGoBack());
    });
  }

  private final class Client extends WebViewClient {
    /**
     * All web views share one render process. When it ends, `OwnPage` restarts the whole screen. So there is
     * nothing to do here.
     */
    @Override
    public boolean onRenderProcessGone(WebView own, RenderProcessGoneDetail detail) {
      return true;
    }

    @Override
    public boolean shouldOverrideUrlLoading(WebView own, WebResourceRequest request) {
      if (!request.isForMainFrame()) return !isOfTheWeb(request.getUrl());
      tell("web-link", "url", request.getUrl().toString(), "isRedirect", request.isRedirect());
      return true;
    }

    @Override
    public void onPageFinished(WebView own, String url) {
      loaded();
    }

    /**
     * Called for each new address. `onPageFinished` isn't enough: the back key must work while a page is
     * still loading, and a navigation within a page loads nothing.
     */
    @Override
    public void doUpdateVisitedHistory(WebView own, String url, boolean again) {
      loaded();
    }

    @Override
    public void onReceivedError(WebView own, WebResourceRequest request, WebResourceError error) {
      if (request.isForMainFrame())
        tell("web-failed", "url", request.getUrl().toString(), "message", Json.text(error.getDescription()));
    }

    @Override
    public void onReceivedHttpError(WebView own, WebResourceRequest request, WebResourceResponse reply) {
      if (request.isForMainFrame())
        tell("web-failed", "url", request.getUrl().toString(), "status", reply.getStatusCode(), "message",
            Json.text(reply.getReasonPhrase()));
    }

    @Override
    public void onReceivedSslError(WebView own, SslErrorHandler handler, SslError error) {
      handler.cancel();
      tell("web-failed", "url", error.getUrl(), "message", error.toString());
    }
  }

  private final class Chrome extends WebChromeClient {
    @Override
    public void onProgressChanged(WebView own, int percent) {
      tell("web-progress", "percent", percent);
    }

    @Override
    public void onReceivedTitle(WebView own, String title) {
      tell("web-title", "title", title);
    }

    /**
     * Asks the app whether the page may use the camera or the microphone. If a page also asks for something
     * else, that part is never granted.
     */
    @Override
    public void onPermissionRequest(PermissionRequest request) {
      JSONArray devices = new JSONArray();
      for (String resource : request.getResources())
        for (int i = 0; i < RESOURCES.length; i++)
          if (RESOURCES[i].equals(resource)) devices.put(DEVICES[i]);
      int question = request.hashCode();
      questions.put(question, request);
      String origin = request.getOrigin().toString().replaceAll("/$", "");
      tell("web-permission", "question", question, "origin", origin, "devices", devices);
    }

    @Override
    public boolean onShowFileChooser(WebView own, ValueCallback<Uri[]> take, FileChooserParams choice) {
      pickers.choose(choice, take);
      return true;
    }
  }
}
