package registrar.host;

import java.io.File;
import java.io.IOException;
import java.nio.charset.StandardCharsets;
import java.security.GeneralSecurityException;
import java.util.Arrays;
import javax.crypto.AEADBadTagException;
import javax.crypto.Cipher;
import javax.crypto.SecretKey;
import javax.crypto.spec.GCMParameterSpec;
import org.json.JSONException;
import org.json.JSONObject;

/** Stores texts in one encrypted file. */
public final class Vault {
  private static final int NONCE = 12, TAG_BITS = 128;

  private final File file;

  public Vault(File file) {
    this.file = file;
  }

  Object read(String name) throws GeneralSecurityException, IOException, JSONException {
    return load().opt(name);
  }

  /** Null deletes the text. */
  Object write(String name, Object value) throws GeneralSecurityException, IOException, JSONException {
    JSONObject texts = load();
    texts.put(name, value == JSONObject.NULL ? null : value);
    Cipher cipher = Cipher.getInstance("AES/GCM/NoPadding");
    cipher.init(Cipher.ENCRYPT_MODE, Keystore.vaultKeyForWriting());
    byte[] sealed = cipher.doFinal(texts.toString().getBytes(StandardCharsets.UTF_8));
    byte[] content = Arrays.copyOf(cipher.getIV(), NONCE + sealed.length);
    System.arraycopy(sealed, 0, content, NONCE, sealed.length);
    Documents.replace(file, content);
    return null;
  }

  /**
   * Returns an empty object if the key of the file is missing. This happens on a new phone: Android copies
   * the file from the old phone, but not the key. After any other error, the texts must not be overwritten.
   */
  private JSONObject load() throws GeneralSecurityException, IOException, JSONException {
    byte[] content = Documents.read(file);
    if (content == null || content.length < NONCE + TAG_BITS / 8) return new JSONObject();
    SecretKey key = Keystore.vaultKey();
    if (key == null) return new JSONObject();
    Cipher cipher = Cipher.getInstance("AES/GCM/NoPadding");
    cipher.init(Cipher.DECRYPT_MODE, key, new GCMParameterSpec(TAG_BITS, content, 0, NONCE));
    try {
      byte[] texts = cipher.doFinal(content, NONCE, content.length - NONCE);
      return new JSONObject(new String(texts, StandardCharsets.UTF_8));
    } catch (AEADBadTagException foreign) {
      // The new phone already has a key of its own.
      return new JSONObject();
    }
  }
}
