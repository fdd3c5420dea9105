package registrar.phone;

import android.app.Activity;
import android.app.KeyguardManager;
import android.content.pm.PackageManager;
import android.hardware.biometrics.BiometricManager;
import android.hardware.biometrics.BiometricManager.Authenticators;
import android.hardware.biometrics.BiometricPrompt;
import android.hardware.fingerprint.FingerprintManager;
import android.os.Build;
import android.os.CancellationSignal;
import android.util.SparseArray;
import java.security.Signature;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.Executor;
import org.json.JSONArray;
import org.json.JSONObject;
import registrar.host.Json;
import registrar.host.Keys;

/** The system's prompt for a fingerprint or a face. It exists since Android 9. */
final class Biometry implements Keys.Prompt {
  private static final SparseArray<String> FAULTS = new SparseArray<>();

  static {
    FAULTS.put(BiometricPrompt.BIOMETRIC_ERROR_USER_CANCELED, "userCanceled");
    FAULTS.put(BiometricPrompt.BIOMETRIC_ERROR_CANCELED, "systemCanceled");
    FAULTS.put(BiometricPrompt.BIOMETRIC_ERROR_HW_UNAVAILABLE, "notAvailable");
    FAULTS.put(BiometricPrompt.BIOMETRIC_ERROR_HW_NOT_PRESENT, "notSupported");
    FAULTS.put(BiometricPrompt.BIOMETRIC_ERROR_NO_BIOMETRICS, "notEnrolled");
    FAULTS.put(BiometricPrompt.BIOMETRIC_ERROR_LOCKOUT, "lockedOut");
    FAULTS.put(BiometricPrompt.BIOMETRIC_ERROR_LOCKOUT_PERMANENT, "lockedOutPermanent");
    FAULTS.put(BiometricPrompt.BIOMETRIC_ERROR_NO_DEVICE_CREDENTIAL, "passcodeNotSet");
  }

  private static final String[] FEATURES = {
      PackageManager.FEATURE_FINGERPRINT, PackageManager.FEATURE_FACE, PackageManager.FEATURE_IRIS};
  private static final String[] KINDS = {"fingerprint", "face", "iris"};

  private final Activity activity;

  Biometry(Activity activity) {
    this.activity = activity;
  }

  Object describe() {
    int state = state();
    boolean enrolled = state != BiometricPrompt.BIOMETRIC_ERROR_NO_BIOMETRICS
        && state != BiometricPrompt.BIOMETRIC_ERROR_HW_NOT_PRESENT;
    JSONArray kinds = new JSONArray();
    for (int i = 0; i < KINDS.length; i++)
      if (enrolled && activity.getPackageManager().hasSystemFeature(FEATURES[i])) kinds.put(KINDS[i]);
    return Json.of("screenLock", activity.getSystemService(KeyguardManager.class).isDeviceSecure(),
        "available", state == BiometricManager.BIOMETRIC_SUCCESS, "kinds", kinds, "reason",
        FAULTS.get(state, ""));
  }

  /** Returns whether biometrics are available. Uses the same error codes as the prompt. */
  private int state() {
    if (Build.VERSION.SDK_INT >= 30)
      return activity.getSystemService(BiometricManager.class)
          .canAuthenticate(Authenticators.BIOMETRIC_STRONG);
    if (Build.VERSION.SDK_INT == 29)
      return activity.getSystemService(BiometricManager.class).canAuthenticate();
    FingerprintManager fingers = activity.getSystemService(FingerprintManager.class);
    if (Build.VERSION.SDK_INT < 28 || fingers == null || !fingers.isHardwareDetected())
      return BiometricPrompt.BIOMETRIC_ERROR_HW_NOT_PRESENT;
    return fingers.hasEnrolledFingerprints() ? BiometricManager.BIOMETRIC_SUCCESS
                                             : BiometricPrompt.BIOMETRIC_ERROR_NO_BIOMETRICS;
  }

  @Override
  public CompletableFuture<JSONObject> show(JSONObject texts, Signature signature) {
    if (Build.VERSION.SDK_INT < 28)
      return CompletableFuture.completedFuture(Json.of("fault", "notSupported"));
    return CompletableFuture.completedFuture(texts).thenComposeAsync(
        given -> ask(given, signature), activity.getMainExecutor());
  }

  private CompletableFuture<JSONObject> ask(JSONObject texts, Signature signature) {
    CompletableFuture<JSONObject> answer = new CompletableFuture<>();
    Executor ui = activity.getMainExecutor();
    BiometricPrompt.Builder builder =
        new BiometricPrompt.Builder(activity)
            .setTitle(texts.optString("title"))
            .setNegativeButton(texts.optString("cancel"), ui,
                (dialog, button) -> answer.complete(Json.of("fault", "userCanceled")));
    if (texts.has("text")) builder.setDescription(texts.optString("text"));
    // Without a signature, the system would also accept weak face recognition, which can be deceived.
    if (Build.VERSION.SDK_INT >= 30) builder.setAllowedAuthenticators(Authenticators.BIOMETRIC_STRONG);
    BiometricPrompt.AuthenticationCallback end = new BiometricPrompt.AuthenticationCallback() {
      @Override
      public void onAuthenticationSucceeded(BiometricPrompt.AuthenticationResult result) {
        answer.complete(new JSONObject());
      }

      @Override
      public void onAuthenticationError(int code, CharSequence message) {
        // On Android 9 to 11, `message` is null for error codes that the maker of the phone has added.
        answer.complete(Json.of("fault", FAULTS.get(code, "unknown"), "message", Json.text(message)));
      }
    };
    BiometricPrompt prompt = builder.build();
    CancellationSignal never = new CancellationSignal();
    if (signature == null) prompt.authenticate(never, ui, end);
    else prompt.authenticate(new BiometricPrompt.CryptoObject(signature), never, ui, end);
    return answer;
  }
}
