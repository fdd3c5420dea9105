package registrar.phone;

import android.app.Activity;
import android.webkit.CookieManager;
import java.util.HashMap;
import java.util.Map;
import org.json.JSONException;
import org.json.JSONObject;
import registrar.host.Fault;
import registrar.services.AdvertisingId;
import registrar.services.Alipay;
import registrar.services.Analytics;
import registrar.services.FaceVerification;
import registrar.services.NationalIdentity;
import registrar.services.Services;

/** Answers the `plugin` calls: the app's own native functions, and the installed third-party services. */
final class Plugins {
  private interface Method {
    Object run(JSONObject args) throws Exception;
  }

  /** A method without a result. */
  private interface Action {
    void run(JSONObject args) throws Exception;
  }

  private final Map<String, Method> methods = new HashMap<>();

  Plugins(Activity activity, Apps apps, Runnable restart) {
    String own = "com.korvan.domain.nativeMethod";
    on(own, "getChannelName", args -> null);
    on(own, "getAppMsgToken", args -> null);
    on(own, "getCookieStringForHost",
        args -> CookieManager.getInstance().getCookie("https://" + args.getString("host")));
    tell(own, "restartApp", args -> restart.run());
    on(own, "isInstallQQ", args -> apps.hasQq());
    on(own, "openWxScanner", args -> apps.openWechatScanner());

    FaceVerification face = Services.faceVerification(activity);
    if (face != null) {
      tell("aliyun_face_plugin", "init", args -> face.start());
      on("aliyun_face_plugin", "getMetaInfos", args -> face.describeDevice());
      on("aliyun_face_plugin", "verify", args -> face.verify(args.getString("certifyId")));
    }
    NationalIdentity identity = Services.nationalIdentity(activity);
    if (identity != null) {
      on("authentication_national", "authentication", identity::authenticate);
      tell("authentication_national", "processAuth", args -> identity.comeBack(args.getString("uri")));
    }
    AdvertisingId id = Services.advertisingId(activity);
    if (id != null) {
      on("com.korvan.plugins.oaid", "init", id::prepare);
      on("com.korvan.plugins.oaid", "initCert", args -> id.useCertificate(args.getString("cert")));
      on("com.korvan.plugins.oaid", "initSDK", args -> id.start());
      on("com.korvan.plugins.oaid", "getOAID", args -> id.get());
    }
    Analytics analytics = Services.analytics(activity);
    if (analytics != null) {
      tell("com.korvan.plugins.analytics", "init", analytics::start);
      tell("com.korvan.plugins.analytics", "onEvent",
          args -> analytics.count(args.getString("key"), args.getJSONObject("values")));
    }
    on("com.korvan.plugins.payment", "pay", args -> Alipay.pay(activity, args.getString("order")));
  }

  private void on(String channel, String name, Method method) {
    methods.put(channel + ", " + name, method);
  }

  private void tell(String channel, String name, Action action) {
    on(channel, name, args -> {
      action.run(args);
      return null;
    });
  }

  Object call(JSONObject call) throws Exception {
    String name = call.getString("channel") + ", " + call.getString("method");
    Method method = methods.get(name);
    if (method == null) throw new Fault("refused", "not installed: " + name);
    JSONObject args = call.optJSONObject("args");
    return method.run(args == null ? new JSONObject() : args);
  }
}
