package registrar.host;

import android.os.Build;
import android.security.keystore.KeyGenParameterSpec;
import android.security.keystore.KeyProperties;
import java.io.IOException;
import java.security.GeneralSecurityException;
import java.security.Key;
import java.security.KeyPairGenerator;
import java.security.KeyStore;
import java.security.PrivateKey;
import java.security.PublicKey;
import java.security.spec.ECGenParameterSpec;
import javax.crypto.KeyGenerator;
import javax.crypto.SecretKey;

/** Keys that never leave the device's keystore. */
final class Keystore {
  private static final String PROVIDER = "AndroidKeyStore";
  private static final String VAULT = "vault";
  private static final String SIGNS = "signs ";

  private static KeyStore store() throws GeneralSecurityException, IOException {
    KeyStore store = KeyStore.getInstance(PROVIDER);
    store.load(null);
    return store;
  }

  /** Returns null if there is no key with this alias. Throws if the keystore doesn't work at the moment. */
  private static Key find(String alias) throws GeneralSecurityException, IOException {
    KeyStore store = store();
    Key key = store.getKey(alias, null);
    if (key != null) return key;
    // Before Android 12, `getKey` also returns null if the keystore doesn't work. `deleteEntry` throws then,
    // but not for a missing key. So this deletes a key that never exists, and then asks again.
    store.deleteEntry("none");
    return store.getKey(alias, null);
  }

  /** Returns null if there is no key yet. */
  static SecretKey vaultKey() throws GeneralSecurityException, IOException {
    return (SecretKey) find(VAULT);
  }

  /**
   * Creates the key if there seems to be none. It replaces any old key, so all texts must be encrypted
   * again.
   */
  static SecretKey vaultKeyForWriting() throws GeneralSecurityException, IOException {
    SecretKey known = (SecretKey) store().getKey(VAULT, null);
    if (known != null) return known;
    KeyGenerator generator = KeyGenerator.getInstance(KeyProperties.KEY_ALGORITHM_AES, PROVIDER);
    generator.init(
        new KeyGenParameterSpec.Builder(VAULT, KeyProperties.PURPOSE_ENCRYPT | KeyProperties.PURPOSE_DECRYPT)
            .setBlockModes(KeyProperties.BLOCK_MODE_GCM)
            .setEncryptionPaddings(KeyProperties.ENCRYPTION_PADDING_NONE)
            // Some phones can't create longer keys.
            .setKeySize(128)
            .build());
    return generator.generateKey();
  }

  /** Returns null if there is no key with this alias. */
  static PrivateKey get(String alias) throws GeneralSecurityException, IOException {
    return (PrivateKey) find(SIGNS + alias);
  }

  /**
   * Creates a key. Each signature needs a fingerprint or a face. The system deletes the key when another
   * fingerprint or face is added.
   */
  static PublicKey make(String alias) throws GeneralSecurityException {
    KeyGenParameterSpec.Builder key =
        new KeyGenParameterSpec.Builder(SIGNS + alias, KeyProperties.PURPOSE_SIGN)
            .setAlgorithmParameterSpec(new ECGenParameterSpec("secp256r1"))
            .setDigests(KeyProperties.DIGEST_SHA256)
            .setUserAuthenticationRequired(true);
    if (Build.VERSION.SDK_INT >= 30)
      key.setUserAuthenticationParameters(0, KeyProperties.AUTH_BIOMETRIC_STRONG);
    KeyPairGenerator generator = KeyPairGenerator.getInstance(KeyProperties.KEY_ALGORITHM_EC, PROVIDER);
    generator.initialize(key.build());
    return generator.generateKeyPair().getPublic();
  }

  static void delete(String alias) throws GeneralSecurityException, IOException {
    store().deleteEntry(SIGNS + alias);
  }
}
