package registrar.host;

import java.nio.charset.StandardCharsets;
import java.security.GeneralSecurityException;
import java.security.InvalidKeyException;
import java.security.KeyStoreException;
import java.security.PrivateKey;
import java.security.ProviderException;
import java.security.PublicKey;
import java.security.Signature;
import java.security.UnrecoverableKeyException;
import java.util.Base64;
import java.util.concurrent.CompletableFuture;
import org.json.JSONException;
import org.json.JSONObject;

/** P-256 keys. The user must confirm each signature with a fingerprint or a face. */
public final class Keys {
  public interface Prompt {
    /**
     * Shows the prompt. Resolves to a `BiometricAnswer` (see `src/platform/host.ts`). If a `signature` is
     * given, the user's confirmation unlocks it.
     */
    CompletableFuture<JSONObject> show(JSONObject texts, Signature signature);
  }

  private interface Work {
    String run() throws Exception;
  }

  private final Prompt prompt;

  public Keys(Prompt prompt) {
    this.prompt = prompt;
  }

  Object create(JSONObject job) throws Exception {
    String alias = job.getString("alias");
    if (Keystore.get(alias) != null) return Json.of("fault", "keyAlreadyExists");
    return afterPrompt(job, null, () -> pem(Keystore.make(alias)));
  }

  Object sign(JSONObject job) throws Exception {
    Signature signature = Signature.getInstance("SHA256withECDSA");
    try {
      PrivateKey key = Keystore.get(job.getString("alias"));
      if (key == null) return Json.of("fault", "keyNotFound");
      signature.initSign(key);
    } catch (InvalidKeyException | UnrecoverableKeyException e) {
      // The system has deleted the key, because another fingerprint or face was added.
      return Json.of("fault", "keyInvalidated", "message", Json.text(e.getMessage()));
    } catch (KeyStoreException | ProviderException e) {
      // The keystore doesn't work at the moment. The key may still exist.
      return Json.of("fault", "unknown");
    }
    byte[] payload = job.getString("payload").getBytes(StandardCharsets.UTF_8);
    return afterPrompt(job, signature, () -> signed(signature, payload));
  }

  Object delete(JSONObject job) throws Exception {
    Keystore.delete(job.getString("alias"));
    return new JSONObject();
  }

  private Object afterPrompt(JSONObject job, Signature signature, Work work) throws JSONException {
    return prompt.show(job.getJSONObject("prompt"), signature).thenApplyAsync(answer -> {
      if (answer.has("fault")) return answer;
      try {
        return Json.of("value", work.run());
      } catch (Exception e) {
        return Json.of("fault", "unknown", "message", Json.text(e.getMessage()));
      }
    }, CommonCalls.WIDE);
  }

  private static String signed(Signature signature, byte[] payload) throws GeneralSecurityException {
    signature.update(payload);
    return Base64.getEncoder().encodeToString(signature.sign());
  }

  private static String pem(PublicKey key) {
    String text = Base64.getMimeEncoder(64, new byte[] {'\n'}).encodeToString(key.getEncoded());
    return "-----BEGIN PUBLIC KEY-----\n" + text + "\n-----END PUBLIC KEY-----\n";
  }
}
