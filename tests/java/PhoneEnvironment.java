import android.app.Instrumentation;
import android.os.Bundle;
import javax.inject.Named;
import org.robolectric.android.internal.AndroidTestEnvironment;
import org.robolectric.internal.ShadowProvider;
import org.robolectric.pluginapi.Sdk;
import org.robolectric.pluginapi.TestEnvironmentLifecyclePlugin;

/** Replaces Robolectric's instrumentation, which needs a library that isn't on Maven Central. */
public final class PhoneEnvironment extends AndroidTestEnvironment {
  public PhoneEnvironment(
      @Named("runtimeSdk") Sdk running, @Named("compileSdk") Sdk compiled, ShadowProvider[] shadows,
      TestEnvironmentLifecyclePlugin[] plugins) {
    super(running, compiled, shadows, plugins);
  }

  @Override
  protected Instrumentation pickInstrumentation() {
    return new Instrumentation() {
      @Override
      public void runOnMainSync(Runnable task) {
        task.run();
      }

      @Override
      public void finish(int result, Bundle results) {
      }
    };
  }
}
