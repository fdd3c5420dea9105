package registrar.services;

import android.app.Activity;
import android.content.Intent;

/**
 * Creates the third-party services whose SDKs are only available from their vendors. Null means that the
 * service isn't installed. To install one:
 *
 * 1. Put the jar file of its SDK into `android/libs`.
 * 2. Add its activities and permissions to `AndroidManifest.xml`, and its resources to `android/res`.
 * 3. Create the service here. This class is called at each start of the app, before the user has accepted the
 *    privacy policy. So the service may use its SDK only when one of its methods is called.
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

  /**
   * Called when another app returns a result to a service that has opened it with `startActivityForResult`.
   * Pass the result to the SDK of this service.
   */
  public static void takeResult(int number, int result, Intent data) {
  }
}
