package registrar.phone;

import android.app.Activity;
import android.content.ActivityNotFoundException;
import android.content.Intent;
import android.content.pm.PackageManager;
import android.util.SparseArray;
import java.util.Arrays;
import java.util.concurrent.CompletableFuture;

/** Opens other apps and the system's permission dialogs, and returns their results. */
final class Visits {
  private final Activity activity;
  private final SparseArray<CompletableFuture<Intent>> away = new SparseArray<>();
  private int lastNumber;

  Visits(Activity activity) {
    this.activity = activity;
  }

  /** Opens another app. Resolves to null if the user came back without a result. */
  CompletableFuture<Intent> go(Intent intent) {
    CompletableFuture<Intent> visit = new CompletableFuture<>();
    away.put(++lastNumber, visit);
    try {
      activity.startActivityForResult(intent, lastNumber);
    } catch (ActivityNotFoundException | SecurityException e) {
      away.remove(lastNumber);
      visit.completeExceptionally(e);
    }
    return visit;
  }

  /** Asks the user for permissions. Resolves at once if all of them were granted before. */
  CompletableFuture<Intent> ask(String... permissions) {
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

  void end(int number, int result, Intent found) {
    CompletableFuture<Intent> visit = away.get(number);
    away.remove(number);
    if (visit != null) visit.complete(result == Activity.RESULT_OK ? found : null);
  }
}
