package registrar.services;

import org.json.JSONObject;

/** Reads the device's advertising id. Methods that return a number return 1 for success. */
public interface AdvertisingId {
  int prepare(JSONObject wanted);

  int useCertificate(String certificate);

  int start();

  String get();
}
