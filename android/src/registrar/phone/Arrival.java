package registrar.phone;

import android.app.Activity;
import android.content.Intent;
import android.os.Bundle;
import java.util.ArrayDeque;
import java.util.Queue;
import registrar.host.Bridge;

/**
 * Receives links and taps on notifications. This activity shows nothing and closes at once. So a camera or
 * payment app above the app's screen stays open.
 */
public final class Arrival extends Activity {
  /** The component name for taps on notifications. Other apps can't start it. */
  static final String NOTIFICATION = "registrar.phone.Notification";

  private static final Queue<Intent> NEWS = new ArrayDeque<>();

  @Override
  protected void onCreate(Bundle saved) {
    super.onCreate(saved);
    // If the user starts the app from the list of recent apps, the intent is an old one that has already been
    // handled.
    boolean again = (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
    if (!again) NEWS.add(getIntent());
    if (isTaskRoot()) startActivity(new Intent(this, MainActivity.class));
    finish();
  }

  static boolean hasNews() {
    return !NEWS.isEmpty();
  }

  /**
   * Sends the waiting links and notifications to the page. Called whenever the app's screen comes to the
   * front.
   */
  static void tell(Bridge bridge) {
    for (Intent intent = NEWS.poll(); intent != null; intent = NEWS.poll()) {
      if (intent.getComponent().getClassName().equals(NOTIFICATION))
        bridge.tell("notification", "payload", String.valueOf(intent.getStringExtra("payload")));
      else if (intent.getData() != null) bridge.tell("link", "url", intent.getDataString());
    }
  }
}
