package registrar.services;

import android.app.Activity;

/**
 * The services of outside parties in this app. They come from their makers only: a deployment that has one
 * puts its jar into `android/libs` and makes it here. Null means that it isn't installed.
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
