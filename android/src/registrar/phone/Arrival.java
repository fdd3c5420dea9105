package registrar.phone;

import android.app.Activity;
import android.content.Intent;
import android.os.Bundle;
import java.util.ArrayDeque;
import java.util.Queue;
import registrar.host.Bridge;

/**
 * Where links and taps on notifications come in. It shows nothing and goes at once, so that a camera or a
 * payment that lies over the app's screen stays there.
 */
public final class Arrival extends Activity {
  /** Taps on notifications come by this name, which no other app can use. */
  static final String NOTIFICATION = "registrar.phone.Notification";

  private static final Queue<Intent> NEWS = new ArrayDeque<>();

  @Override
  protected void onCreate(Bundle saved) {
    super.onCreate(saved);
    // An app that comes back from the list of recent ones has told of its link before.
    boolean again = (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
    if (!again) NEWS.add(getIntent());
    if (isTaskRoot()) startActivity(new Intent(this, MainActivity.class));
    finish();
  }

  static boolean hasNews() {
    return !NEWS.isEmpty();
  }

  /** For the app's screen, whenever the user comes to it. */
  static void tell(Bridge bridge) {
    for (Intent intent = NEWS.poll(); intent != null; intent = NEWS.poll()) {
      if (intent.getComponent().getClassName().equals(NOTIFICATION))
        bridge.tell("notification", "payload", String.valueOf(intent.getStringExtra("payload")));
      else if (intent.getData() != null) bridge.tell("link", "url", intent.getDataString());
    }
  }
}
