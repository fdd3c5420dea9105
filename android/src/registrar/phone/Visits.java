package registrar.phone;

import android.app.Activity;
import android.content.Intent;
import android.content.pm.PackageManager;
import android.util.SparseArray;
import java.util.Arrays;
import java.util.concurrent.CompletableFuture;

/** Opens other apps and the system's permission dialogs, and returns their results. */
final class Visits {
  /** All numbers of this class are greater, so that they differ from the numbers of third-party services. */
  private static final int BEFORE_FIRST = 1 << 30;
  /**
   * Shared by all activities: when Android replaces an activity, the new one gets the results of the apps
   * that the old one has opened.
   */
  private static int lastNumber = BEFORE_FIRST;

  private final Activity activity;
  private final SparseArray<CompletableFuture<Intent>> away = new SparseArray<>();
  private CompletableFuture<Intent> lastQuestion = CompletableFuture.completedFuture(null);

  Visits(Activity activity) {
    this.activity = activity;
  }

  /** Opens another app. Resolves to null if the user came back without a result. */
  CompletableFuture<Intent> go(Intent intent) {
    CompletableFuture<Intent> visit = new CompletableFuture<>();
    away.put(++lastNumber, visit);
    try {
      activity.startActivityForResult(intent, lastNumber);
    } catch (RuntimeException e) {
      // For example, no app can open the intent, or the intent is too long for Android.
      away.remove(lastNumber);
      visit.completeExceptionally(e);
    }
    return visit;
  }

  /**
   * Asks the user for permissions that aren't granted yet. Waits until the last question is answered, because
   * Android refuses a second question while one is open.
   */
  CompletableFuture<Intent> ask(String... permissions) {
    lastQuestion = lastQuestion.handle((none, error) -> permissions).thenCompose(this::askNow);
    return lastQuestion;
  }

  private CompletableFuture<Intent> askNow(String[] permissions) {
    CompletableFuture<Intent> question = new CompletableFuture<>();
    if (Arrays.stream(permissions).allMatch(this::isAllowed)) {
      question.complete(null);
      return question;
    }
    away.put(++lastNumber, question);
    activity.requestPermissions(permissions, lastNumber);
    return question;
  }

  boolean isAllowed(String permission) {
    return activity.checkSelfPermission(permission) == PackageManager.PERMISSION_GRANTED;
  }

  static boolean isOwn(int number) {
    return number > BEFORE_FIRST;
  }

  /** Returns false if this activity hasn't asked for the result. */
  boolean end(int number, int result, Intent found) {
    CompletableFuture<Intent> visit = away.get(number);
    away.remove(number);
    if (visit != null) visit.complete(result == Activity.RESULT_OK ? found : null);
    return visit != null;
  }
}
