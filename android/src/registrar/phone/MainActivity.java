package registrar.phone;

import android.app.Activity;
import android.content.Intent;
import android.os.Bundle;
import android.os.Handler;
import android.os.Looper;
import android.view.View;
import android.view.WindowInsets;
import android.webkit.JavascriptInterface;
import android.webkit.WebView;
import android.widget.FrameLayout;
import java.util.Locale;
import java.util.Queue;
import java.util.UUID;
import java.util.concurrent.ConcurrentLinkedQueue;
import org.json.JSONException;
import registrar.host.Bridge;
import registrar.host.Site;

/** The app's only screen: the web app, and over it the pages of the web that it lays there. */
public final class MainActivity extends Activity {
  /** Taps on notifications come by this name, which no other app can use. */
  static final String NOTIFICATION = "registrar.phone.Notification";

  private final Visits visits = new Visits(this);
  private FrameLayout screen;
  private WebView page;
  private Bridge bridge;
  private WebPages webs;
  private int barAbove;
  private int barBelow;
  private int keyboard;

  @Override
  protected void onCreate(Bundle saved) {
    super.onCreate(saved);
    screen = new FrameLayout(this);
    page = new WebView(this);
    screen.addView(page);
    setContentView(screen);
    screen.setSystemUiVisibility(View.SYSTEM_UI_FLAG_LAYOUT_STABLE | View.SYSTEM_UI_FLAG_LAYOUT_FULLSCREEN
        | View.SYSTEM_UI_FLAG_LAYOUT_HIDE_NAVIGATION | View.SYSTEM_UI_FLAG_LIGHT_STATUS_BAR
        | View.SYSTEM_UI_FLAG_LIGHT_NAVIGATION_BAR);
    screen.setOnApplyWindowInsetsListener((view, insets) -> fit(insets));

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
    page.setWebViewClient(new OwnPage(this, bridge, this::showBars));
    page.setWebChromeClient(new OwnPage.Chrome(pickers));
    page.loadUrl(Site.START + "?key=" + host.key);
    // An app that comes back from the list of recent ones has told of its link before.
    boolean again = (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
    if (saved == null && !again) hear(getIntent());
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
  protected void onNewIntent(Intent intent) {
    super.onNewIntent(intent);
    hear(intent);
  }

  private void hear(Intent intent) {
    if (intent.getComponent() != null && intent.getComponent().getClassName().equals(NOTIFICATION))
      bridge.tell("notification", "payload", String.valueOf(intent.getStringExtra("payload")));
    else if (intent.getData() != null) bridge.tell("link", "url", intent.getDataString());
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
    if (bridge.isHeard()) bridge.tell("back");
    else super.onBackPressed();
  }

  /** What the page repeats rests while nobody sees it; what the server sends still arrives. */
  @Override
  protected void onStop() {
    super.onStop();
    webs.pause(true);
    page.onPause();
    page.pauseTimers();
  }

  @Override
  protected void onStart() {
    super.onStart();
    page.resumeTimers();
    page.onResume();
    webs.pause(false);
  }

  @Override
  protected void onDestroy() {
    super.onDestroy();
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
