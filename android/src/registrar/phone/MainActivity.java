package registrar.phone;

import android.app.Activity;
import android.content.Intent;
import android.graphics.Color;
import android.os.Build;
import android.os.Bundle;
import android.os.Handler;
import android.os.Looper;
import android.view.View;
import android.view.WindowInsets;
import android.webkit.JavascriptInterface;
import android.webkit.WebSettings;
import android.webkit.WebView;
import android.widget.FrameLayout;
import android.window.OnBackInvokedDispatcher;
import java.util.Locale;
import java.util.Queue;
import java.util.UUID;
import java.util.concurrent.ConcurrentLinkedQueue;
import org.json.JSONException;
import registrar.host.Bridge;
import registrar.host.Site;
import registrar.services.Services;

/** The app's only visible screen. It shows the web app, and embedded web pages above it. */
public final class MainActivity extends Activity {
  private static final String ADDRESS = "address";
  /** Android ends an app that saves about a megabyte. An address can contain a long link from another app. */
  private static final int LONGEST_ADDRESS = 100_000;

  private final Visits visits = new Visits(this);
  private FrameLayout screen;
  /** Null if this activity only shows an error message, or closes before the page was loaded. */
  private WebView page;
  private Bridge bridge;
  private WebPages webs;
  /** The address of the current page in the app. Null until the first page was loaded. */
  private String address;
  private int barAbove;
  private int barBelow;
  private int keyboard;

  @Override
  protected void onCreate(Bundle saved) {
    super.onCreate(saved);
    // When another app is in front, such as the camera, some launchers start a second activity. It must close
    // again.
    if (!isTaskRoot() && getIntent().hasCategory(Intent.CATEGORY_LAUNCHER)) {
      finish();
      return;
    }
    page = DeviceWebView.open(this);
    if (page == null) return;
    // Shows the window's background with the logo until the first page of the app is visible.
    page.setBackgroundColor(Color.TRANSPARENT);
    screen = new FrameLayout(this);
    screen.addView(page);
    setContentView(screen);
    screen.setSystemUiVisibility(View.SYSTEM_UI_FLAG_LAYOUT_STABLE | View.SYSTEM_UI_FLAG_LAYOUT_FULLSCREEN
        | View.SYSTEM_UI_FLAG_LAYOUT_HIDE_NAVIGATION | View.SYSTEM_UI_FLAG_LIGHT_STATUS_BAR
        | View.SYSTEM_UI_FLAG_LIGHT_NAVIGATION_BAR);
    screen.setOnApplyWindowInsetsListener((view, insets) -> fit(insets));
    BarIcons.follow(this, screen);
    // From Android 16 on, the system no longer calls `onBackPressed` by itself.
    if (Build.VERSION.SDK_INT >= 36)
      getOnBackInvokedDispatcher().registerOnBackInvokedCallback(
          OnBackInvokedDispatcher.PRIORITY_DEFAULT, this::onBackPressed);

    Handler main = new Handler(Looper.getMainLooper());
    NativeHost host = new NativeHost();
    bridge = new Bridge(message -> {
      host.messages.add(message);
      main.post(() -> run("hostReply()"));
    });
    bridge.onLeave(host.messages::clear);
    Pickers pickers = new Pickers(this, visits);
    webs = new WebPages(this, screen, bridge, pickers);
    PhoneCalls.answer(bridge, this, visits, pickers, webs, page::reload);

    WebSettings options = WebPage.setUp(page);
    // The sandbox has no https. By default, the web view would block its captcha page.
    if (PhoneCalls.settings(this).optString("API_URL").startsWith("http:"))
      options.setMixedContentMode(WebSettings.MIXED_CONTENT_ALWAYS_ALLOW);
    page.addJavascriptInterface(host, "nativeHost");
    page.setWebViewClient(new OwnPage(this, bridge, this::showBars, address -> this.address = address));
    page.setWebChromeClient(new OwnPage.Chrome(pickers));
    // After a restart by the system, the app opens its last page again. A link or a notification is more
    // important than the last page.
    if (saved != null && !Arrival.hasNews()) address = saved.getString(ADDRESS);
    page.loadUrl(Site.START + "?key=" + host.key + (address == null ? "" : "#" + address));
  }

  /** Saves the current page, because the system may end the app while the user is in another app. */
  @Override
  protected void onSaveInstanceState(Bundle state) {
    super.onSaveInstanceState(state);
    if (address != null && address.length() <= LONGEST_ADDRESS) state.putString(ADDRESS, address);
  }

  /**
   * The object that the page uses to exchange messages with the host. The web view calls it on a thread of
   * its own. Frames in the page can see this object too, so each call needs the key, which is only in the
   * address of the page. The page fetches its messages with `next`. Sent as part of a script, a photo would
   * need many times its size in memory.
   */
  private final class NativeHost {
    final String key = UUID.randomUUID().toString();
    final Queue<String> messages = new ConcurrentLinkedQueue<>();

    @JavascriptInterface
    public void post(String key, String message) throws JSONException {
      if (this.key.equals(key)) bridge.receive(message);
    }

    /** Returns the next message for the page, or null if there is none. */
    @JavascriptInterface
    public String next(String key) {
      return this.key.equals(key) ? messages.poll() : null;
    }
  }

  private void run(String script) {
    page.evaluateJavascript(script, null);
  }

  @Override
  protected void onActivityResult(int number, int result, Intent found) {
    if (!Visits.isOwn(number)) Services.takeResult(number, result, found);
    else if (!visits.end(number, result, found) && page != null) bridge.tell("result-lost");
  }

  @Override
  public void onRequestPermissionsResult(int number, String[] permissions, int[] answers) {
    visits.end(number, RESULT_CANCELED, null);
  }

  @Override
  public void onBackPressed() {
    // If no page is listening, the back key must still close the app.
    if (page != null && bridge.isHeard()) bridge.tell("back");
    else super.onBackPressed();
  }

  /**
   * Stops the animations of the page while the app isn't visible. The timers of the page go on, because it must
   * connect to the server again if it has lost the connection.
   */
  @Override
  protected void onStop() {
    super.onStop();
    if (page == null) return;
    webs.pause(true);
    page.onPause();
  }

  @Override
  protected void onStart() {
    super.onStart();
    if (page == null) return;
    page.onResume();
    webs.pause(false);
  }

  @Override
  protected void onResume() {
    super.onResume();
    if (page != null) Arrival.tell(bridge);
  }

  @Override
  protected void onDestroy() {
    super.onDestroy();
    if (page == null) return;
    bridge.leave();
    screen.removeView(page);
    page.destroy();
  }

  /**
   * The page extends below the system bars and gets their height, to keep that space free. The keyboard makes
   * the page smaller.
   */
  private WindowInsets fit(WindowInsets insets) {
    int bottom = insets.getSystemWindowInsetBottom();
    boolean typing = bottom > insets.getStableInsetBottom();
    screen.setPadding(
        insets.getSystemWindowInsetLeft(), 0, insets.getSystemWindowInsetRight(), typing ? bottom : 0);
    // Otherwise, the logo of the window's background could be visible while the keyboard slides in.
    screen.setBackgroundColor(typing ? Color.WHITE : Color.TRANSPARENT);
    barAbove = inPage(insets.getSystemWindowInsetTop());
    barBelow = typing ? 0 : inPage(bottom);
    showBars();
    int height = typing ? inPage(bottom) : 0;
    if (height != keyboard) bridge.tell("keyboard", "height", height);
    keyboard = height;
    return insets.consumeSystemWindowInsets();
  }

  private int inPage(int pixels) {
    return Math.round(pixels / getResources().getDisplayMetrics().density);
  }

  private void showBars() {
    String set = "document.documentElement.style.setProperty('--inset-%s', '%dpx');";
    run(String.format(Locale.ROOT, set + set, "top", barAbove, "bottom", barBelow));
  }
}
