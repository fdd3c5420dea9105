package registrar.services;

import android.app.Activity;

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
}
