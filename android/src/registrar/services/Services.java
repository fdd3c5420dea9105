package registrar.services;

import android.app.Activity;
import android.content.Intent;

/**
 * Creates the third-party services. Their SDKs are only available from their vendors. To install one, put its
 * jar file into `android/libs` and create the service here. Null means that the service isn't installed.
 */
public final class Services {
  private Services() {
  }

  public static FaceVerification faceVerification(Activity activity) {
    return null;
  }

  public static NationalIdentity nationalIdentity(Activity activity) {
    return null;
  }

  public static AdvertisingId advertisingId(Activity activity) {
    return null;
  }

  public static Analytics analytics(Activity activity) {
    return null;
  }

  public static Payment payment(Activity activity) {
    return null;
  }

  /**
   * Called when another app returns a result to a service that has opened it with `startActivityForResult`.
   * Pass the result to the SDK of this service.
   */
  public static void takeResult(int number, int result, Intent data) {
  }
}
