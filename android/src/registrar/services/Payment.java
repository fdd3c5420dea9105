package registrar.services;

import java.util.concurrent.CompletableFuture;
import org.json.JSONObject;

/** Pays an order that the server has signed. */
public interface Payment {
  /**
   * The payment app comes back by the scheme; the answer has a resultStatus, "9000" for success, and then the app's own
   * result, which proves the payment.
   */
  CompletableFuture<JSONObject> pay(String order, String scheme);
}
