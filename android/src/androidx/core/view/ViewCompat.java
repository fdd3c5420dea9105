package androidx.core.view;

import android.view.View;

/**
 * Alipay's SDK needs three classes of AndroidX, which isn't on Maven Central. They have only the methods that
 * the SDK calls.
 */
public final class ViewCompat {
  private ViewCompat() {
  }

  public static void setOnApplyWindowInsetsListener(View view, OnApplyWindowInsetsListener listener) {
    view.setOnApplyWindowInsetsListener((same, insets) -> {
      listener.onApplyWindowInsets(same, new WindowInsetsCompat(insets));
      return insets;
    });
  }
}
