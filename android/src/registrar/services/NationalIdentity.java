package registrar.services;

import java.util.concurrent.CompletableFuture;
import org.json.JSONObject;

/** The app of the national network identity. */
public interface NationalIdentity {
  /** Takes appID, orgID, bizReq, scheme and type; answers resultCode, resultDesc and authResult. */
  CompletableFuture<JSONObject> authenticate(JSONObject request);

  /** Gets the link by which the identity app came back. */
  void comeBack(String link);
}
