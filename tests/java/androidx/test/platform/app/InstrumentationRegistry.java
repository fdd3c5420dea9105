package androidx.test.platform.app;

import android.app.Instrumentation;
import android.os.Bundle;

/** Replaces a class of Google's test library, which isn't on Maven Central. Robolectric needs only this method. */
public final class InstrumentationRegistry {
  private InstrumentationRegistry() {
  }

  public static void registerInstance(Instrumentation instrumentation, Bundle arguments) {
  }
}
