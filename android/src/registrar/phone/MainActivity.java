package registrar.phone;

import android.app.Activity;
import android.content.Intent;
import android.os.Build;
import android.os.Bundle;
import android.os.Handler;
import android.os.Looper;
import android.view.View;
import android.view.WindowInsets;
import android.webkit.JavascriptInterface;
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

/** The app's only screen: the web app, and over it the pages of the web that it lays there. */
public final class MainActivity extends Activity {
  private static final String ADDRESS = "address";

  /** How many screens the user may see: a new one comes before the old one has gone. */
  private static int shown;

  private final Visits visits = new Visits(this);
  private FrameLayout screen;
  /** None in a screen that only says why, or goes before it has begun. */
  private WebView page;
  private Bridge bridge;
  private WebPages webs;
  /** Where the user is in the app; none before its page has begun. */
  private String address;
  private int barAbove;
  private int barBelow;
  private int keyboard;

  @Override
  protected void onCreate(Bundle saved) {
    super.onCreate(saved);
    // Some launchers ask for a second screen when something lies over the first, such as the camera.
    if (!isTaskRoot() && getIntent().hasCategory(Intent.CATEGORY_LAUNCHER)) {
      finish();
      return;
    }
    page = DeviceWebView.open(this);
    if (page == null) return;
    screen = new FrameLayout(this);
    screen.addView(page);
    setContentView(screen);
    screen.setSystemUiVisibility(View.SYSTEM_UI_FLAG_LAYOUT_STABLE | View.SYSTEM_UI_FLAG_LAYOUT_FULLSCREEN
        | View.SYSTEM_UI_FLAG_LAYOUT_HIDE_NAVIGATION | View.SYSTEM_UI_FLAG_LIGHT_STATUS_BAR
        | View.SYSTEM_UI_FLAG_LIGHT_NAVIGATION_BAR);
    screen.setOnApplyWindowInsetsListener((view, insets) -> fit(insets));
    BarIcons.follow(this, screen);
    // From Android 16 on nothing else tells of the way back.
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

    WebPage.setUp(page);
    page.addJavascriptInterface(host, "nativeHost");
    page.setWebViewClient(new OwnPage(this, bridge, this::showBars, address -> this.address = address));
    page.setWebChromeClient(new OwnPage.Chrome(pickers));
    // Who comes by a link or a notification wants that, and not the page of before.
    if (saved != null && !Arrival.hasNews()) address = saved.getString(ADDRESS);
    page.loadUrl(Site.START + "?key=" + host.key + (address == null ? "" : "#" + address));
  }

  /** The system may end the app while the user is elsewhere, such as in the camera. */
  @Override
  protected void onSaveInstanceState(Bundle state) {
    super.onSaveInstanceState(state);
    state.putString(ADDRESS, address);
  }

  /**
   * Called from the page, on a thread of the web view. Frames in it see this too, but the key stands in the
   * page's address. The page takes its messages by itself: as part of a script, a photo would need many times
   * its size.
   */
  private final class NativeHost {
    final String key = UUID.randomUUID().toString();
    final Queue<String> messages = new ConcurrentLinkedQueue<>();

    @JavascriptInterface
    public void post(String key, String message) throws JSONException {
      if (this.key.equals(key)) bridge.receive(message);
    }

    /** Null when there is none. */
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
    visits.end(number, result, found);
  }

  @Override
  public void onRequestPermissionsResult(int number, String[] permissions, int[] answers) {
    visits.end(number, RESULT_CANCELED, null);
  }

  @Override
  public void onBackPressed() {
    // Without a page that listens there must still be a way out.
    if (page != null && bridge.isHeard()) bridge.tell("back");
    else super.onBackPressed();
  }

  /** What the page repeats rests while nobody sees it; what the server sends still arrives. */
  @Override
  protected void onStop() {
    super.onStop();
    if (page == null) return;
    webs.pause(true);
    page.onPause();
    // Timers stop in all web views of the app.
    if (--shown == 0) page.pauseTimers();
  }

  @Override
  protected void onStart() {
    super.onStart();
    if (page == null) return;
    shown++;
    page.resumeTimers();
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

  /** The page lies under the system's bars and knows their height; the keyboard takes room from it. */
  private WindowInsets fit(WindowInsets insets) {
    int bottom = insets.getSystemWindowInsetBottom();
    boolean typing = bottom > insets.getStableInsetBottom();
    screen.setPadding(
        insets.getSystemWindowInsetLeft(), 0, insets.getSystemWindowInsetRight(), typing ? bottom : 0);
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
