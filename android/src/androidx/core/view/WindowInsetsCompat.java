package androidx.core.view;

import android.view.WindowInsets;

public final class WindowInsetsCompat {
  private final WindowInsets insets;

  WindowInsetsCompat(WindowInsets insets) {
    this.insets = insets;
  }

  public int getSystemWindowInsetTop() {
    return insets.getSystemWindowInsetTop();
  }

  public int getSystemWindowInsetBottom() {
    return insets.getSystemWindowInsetBottom();
  }
}
