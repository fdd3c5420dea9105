package registrar.phone;

import android.app.Activity;
import android.graphics.Bitmap;
import android.graphics.Color;
import android.graphics.Rect;
import android.os.Handler;
import android.os.Looper;
import android.view.PixelCopy;
import android.view.View;
import android.view.Window;
import android.view.WindowInsets;
import java.util.concurrent.Executor;
import registrar.host.CommonCalls;

/**
 * Sets the colour of the icons in the status bar: dark icons above light content, light icons above dark
 * content.
 */
final class BarIcons {
  private static final int PAUSE_MS = 300;
  /** Below this luminance, white icons are easier to read than the system's grey ones. */
  private static final double DARK = 0.4;

  private final Activity activity;
  private final View screen;
  private final Handler main = new Handler(Looper.getMainLooper());
  /** One thread, so that the newest copy arrives last. */
  private final Executor copies = CommonCalls.lane();
  private boolean waits;

  private BarIcons(Activity activity, View screen) {
    this.activity = activity;
    this.screen = screen;
  }

  static void follow(Activity activity, View screen) {
    // Checks the colours only after something was drawn. Otherwise they can't have changed.
    screen.getViewTreeObserver().addOnDrawListener(new BarIcons(activity, screen)::lookSoon);
  }

  private void lookSoon() {
    if (waits) return;
    waits = true;
    main.postDelayed(this::look, PAUSE_MS);
  }

  private void look() {
    waits = false;
    WindowInsets insets = screen.getRootWindowInsets();
    int height = insets == null ? 0 : insets.getSystemWindowInsetTop();
    if (height == 0) return;
    Rect line = new Rect(0, height / 2, screen.getWidth(), height / 2 + 1);
    Window window = activity.getWindow();
    copies.execute(() -> copy(window, line));
  }

  /** Before Android 14, `PixelCopy.request` blocks its thread until the pixels are copied. */
  private void copy(Window window, Rect line) {
    Bitmap seen = Bitmap.createBitmap(8, 1, Bitmap.Config.ARGB_8888);
    try {
      PixelCopy.request(window, line, seen, result -> adapt(result, seen), main);
    } catch (RuntimeException e) {
      // The app isn't visible.
    }
  }

  private void adapt(int result, Bitmap seen) {
    if (result != PixelCopy.SUCCESS) return;
    // Only the two ends of the bar have icons. Between them, the page can have another colour.
    double start = Color.luminance(seen.getPixel(0, 0));
    double end = Color.luminance(seen.getPixel(seen.getWidth() - 1, 0));
    int others = screen.getSystemUiVisibility() & ~View.SYSTEM_UI_FLAG_LIGHT_STATUS_BAR;
    boolean dark = (start + end) / 2 < DARK;
    screen.setSystemUiVisibility(dark ? others : others | View.SYSTEM_UI_FLAG_LIGHT_STATUS_BAR);
  }
}
