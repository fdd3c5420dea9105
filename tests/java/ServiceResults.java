import android.content.Intent;
import java.util.ArrayList;
import java.util.List;
import org.robolectric.annotation.Implementation;
import org.robolectric.annotation.Implements;
import registrar.services.Services;

/** Collects the results that the app passes to third-party services. */
@Implements(Services.class)
public final class ServiceResults {
  static final List<Integer> NUMBERS = new ArrayList<>();

  @Implementation
  protected static void takeResult(int number, int result, Intent data) {
    NUMBERS.add(number);
  }
}
