package registrar.services;

import java.util.concurrent.CompletableFuture;
import org.json.JSONObject;

/** Opens the payment app. */
public interface Payment {
  /**
   * Pays an order that the server has signed. The payment app returns to this app with a link of this
   * `scheme`. The result contains `resultStatus`, which is "9000" for success, and `result`, which proves the
   * payment.
   */
  CompletableFuture<JSONObject> pay(String order, String scheme);
}
