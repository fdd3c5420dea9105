import android.hardware.biometrics.BiometricPrompt;
import android.hardware.biometrics.BiometricPrompt.AuthenticationCallback;
import android.hardware.biometrics.BiometricPrompt.CryptoObject;
import android.os.CancellationSignal;
import java.util.concurrent.Executor;
import org.robolectric.annotation.Implementation;
import org.robolectric.annotation.Implements;

/** The system's prompt for a fingerprint, which Robolectric lacks. */
@Implements(value = BiometricPrompt.class, minSdk = 28)
public final class Finger {
  /** The error that ends each prompt. 0 if the user confirms. */
  static int error;
  static CharSequence message;

  @Implementation
  protected void authenticate(CancellationSignal cancel, Executor executor, AuthenticationCallback callback) {
    executor.execute(() -> {
      if (error == 0) callback.onAuthenticationSucceeded(null);
      else callback.onAuthenticationError(error, message);
    });
  }

  @Implementation
  protected void authenticate(
      CryptoObject key, CancellationSignal cancel, Executor executor, AuthenticationCallback callback) {
    authenticate(cancel, executor, callback);
  }
}
