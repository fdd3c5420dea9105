package registrar.phone;

import android.app.Activity;
import android.util.SparseArray;
import android.view.View;
import android.widget.FrameLayout;
import java.util.concurrent.CompletableFuture;
import org.json.JSONException;
import org.json.JSONObject;
import registrar.host.Bridge;
import registrar.host.Fault;

/** The embedded web pages, which are shown above the app's own page. */
final class WebPages {
  /**
   * Shared by all activities, like the cookies of the device's web views. When Android replaces an activity, the
   * new one can open a page before the old one closes its pages.
   */
  private static final WebCookies COOKIES = new WebCookies();

  private final FrameLayout screen;
  private final Bridge bridge;
  private final Pickers pickers;
  private final SparseArray<WebPage> open = new SparseArray<>();
  private int lastNumber;

  WebPages(Activity activity, FrameLayout screen, Bridge bridge, Pickers pickers) {
    this.screen = screen;
    this.bridge = bridge;
    this.pickers = pickers;
    bridge.onLeave(() -> activity.runOnUiThread(this::closeAll));
  }

  Object open(JSONObject job) throws JSONException {
    int number = ++lastNumber;
    WebPage page = new WebPage(screen.getContext(), number, bridge, pickers);
    open.put(number, page);
    screen.addView(page.view);
    place(page, job.getJSONObject("place"));

    JSONObject first = job.getJSONObject("page");
    CompletableFuture<Object> ready = new CompletableFuture<>();
    COOKIES.open(job.getJSONArray("cookies"), () -> {
      try {
        page.load(first);
        ready.complete(number);
      } catch (Fault | JSONException e) {
        close(number);
        ready.completeExceptionally(e);
      }
    });
    return ready;
  }

  WebPage get(JSONObject job) throws Fault, JSONException {
    WebPage page = open.get(job.getInt("web"));
    if (page == null) throw new Fault("refused", "the web view is closed");
    return page;
  }

  Object place(WebPage page, JSONObject place) {
    page.view.setVisibility(place == null ? View.INVISIBLE : View.VISIBLE);
    if (place == null) return null;
    FrameLayout.LayoutParams layout =
        new FrameLayout.LayoutParams(onScreen(place, "width"), onScreen(place, "height"));
    layout.leftMargin = onScreen(place, "left");
    layout.topMargin = onScreen(place, "top");
    page.view.setLayoutParams(layout);
    return null;
  }

  private int onScreen(JSONObject place, String side) {
    return (int) Math.round(place.optDouble(side) * screen.getResources().getDisplayMetrics().density);
  }

  Object close(int number) {
    WebPage page = open.get(number);
    if (page == null) return null;
    open.remove(number);
    COOKIES.close();
    screen.removeView(page.view);
    page.view.clearCache(true);
    page.view.destroy();
    return null;
  }

  private void closeAll() {
    while (open.size() > 0) close(open.keyAt(0));
  }

  void pause(boolean paused) {
    for (int i = 0; i < open.size(); i++) {
      if (paused) open.valueAt(i).view.onPause();
      else open.valueAt(i).view.onResume();
    }
  }
}
