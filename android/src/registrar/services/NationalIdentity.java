package registrar.services;

import java.util.concurrent.CompletableFuture;
import org.json.JSONObject;

/** Connects to the app of the national network identity service. */
public interface NationalIdentity {
  /**
   * `request` contains `appID`, `orgID`, `bizReq`, `scheme` and `type`. The result contains `resultCode`,
   * `resultDesc` and `authResult`.
   */
  CompletableFuture<JSONObject> authenticate(JSONObject request);

  /** Called with the link that the identity app opens to return to this app. */
  void comeBack(String link);
}
