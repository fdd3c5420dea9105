package registrar.services;

import org.json.JSONObject;

/** The device's advertising id. 1 is the word for success. */
public interface AdvertisingId {
  int prepare(JSONObject wanted);

  int useCertificate(String certificate);

  int start();

  String get();
}
