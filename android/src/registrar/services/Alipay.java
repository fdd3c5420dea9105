package registrar.services;

import android.app.Activity;
import com.alipay.sdk.app.PayTask;
import java.util.concurrent.CompletableFuture;
import org.json.JSONObject;
import registrar.host.CommonCalls;

/** Payments in the Alipay app. If the phone doesn't have this app, the SDK shows a web page instead. */
public final class Alipay {
  private Alipay() {
  }

  /**
   * Pays an order that the server has signed. The result contains `resultStatus`, which is "9000" for
   * success, and `result`, which proves the payment. The SDK sends data about the phone to Alipay from the
   * moment when a `PayTask` is created.
   */
  public static CompletableFuture<JSONObject> pay(Activity activity, String order) {
    return CompletableFuture.supplyAsync(
        () -> new JSONObject(new PayTask(activity).payV2(order, true)), CommonCalls.WIDE);
  }
}
