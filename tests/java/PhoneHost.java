import java.io.BufferedReader;
import java.io.IOException;
import java.io.InputStreamReader;
import java.io.PrintStream;
import java.nio.charset.StandardCharsets;
import java.nio.file.Path;
import java.util.Collections;
import org.junit.runner.JUnitCore;
import org.junit.runner.Result;
import org.junit.runner.notification.Failure;
import org.junit.runners.model.FrameworkMethod;
import org.junit.runners.model.InitializationError;
import org.robolectric.RobolectricTestRunner;
import org.robolectric.annotation.Config;
import org.robolectric.internal.AndroidSandbox.TestEnvironmentSpec;
import org.robolectric.internal.ManifestFactory;
import org.robolectric.internal.ManifestIdentifier;
import org.robolectric.internal.bytecode.InstrumentationConfiguration;
import org.robolectric.util.inject.Injector;

/**
 * Runs the Android app on a JVM. Robolectric contains Android's own code, but it only runs JUnit tests. So each
 * start of the app is a run of the test in `Phone`.
 *
 * The standard input contains a line with a package, a manifest and a folder for the app's data. This line
 * starts the app. All further lines belong to this start, until the next line of this kind.
 */
public final class PhoneHost extends RobolectricTestRunner {
  /** One for all runs, because each injector would load all classes again. */
  private static final Injector INJECTOR =
      defaultInjector()
          .bind(TestEnvironmentSpec.class, new TestEnvironmentSpec(PhoneEnvironment.class))
          .build();
  private static final BufferedReader IN =
      new BufferedReader(new InputStreamReader(System.in, StandardCharsets.UTF_8));
  private static final PrintStream OUT = new PrintStream(System.out, true, StandardCharsets.UTF_8);

  private static final String START = "start\t";
  /** The last line that starts the app, as a list of its parts. */
  public static String[] start;

  public PhoneHost(Class<?> test) throws InitializationError {
    super(test, INJECTOR);
  }

  public static void main(String[] arguments) throws Exception {
    // As on a phone, an error in any thread ends the app.
    Thread.setDefaultUncaughtExceptionHandler((thread, error) -> crash(error));
    read();
    while (true) {
      Result result = new JUnitCore().run(new PhoneHost(Phone.class));
      for (Failure failure : result.getFailures()) crash(failure.getException());
      if (result.getRunCount() == 0)
        crash(new IllegalStateException("Robolectric doesn't support this Android version"));
    }
  }

  private static void crash(Throwable error) {
    error.printStackTrace();
    Runtime.getRuntime().halt(1);
  }

  /** Returns the next line, or null if it starts the app again. Ends the JVM if the test process has ended. */
  public static String read() throws IOException {
    String line = IN.readLine();
    if (line == null) Runtime.getRuntime().halt(0);
    if (!line.startsWith(START)) return line;
    start = line.substring(START.length()).split("\t");
    return null;
  }

  public static void say(String line) {
    OUT.println(line);
  }

  @Override
  protected ManifestFactory getManifestFactory(Config config) {
    return any -> new ManifestIdentifier(
        null, Path.of(start[1]), null, null, Collections.emptyList(), Path.of(start[0]));
  }

  /** Robolectric loads all classes of a test again. `Phone` must use the same `PhoneHost` as the runner. */
  @Override
  protected InstrumentationConfiguration createClassLoaderConfig(FrameworkMethod method) {
    return new InstrumentationConfiguration.Builder(super.createClassLoaderConfig(method))
        .doNotAcquireClass(PhoneHost.class.getName())
        .build();
  }
}
