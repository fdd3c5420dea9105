import android.security.keystore.KeyGenParameterSpec;
import java.io.InputStream;
import java.security.InvalidAlgorithmParameterException;
import java.security.Key;
import java.security.KeyPair;
import java.security.KeyStoreException;
import java.security.Provider;
import java.security.ProviderException;
import java.security.SecureRandom;
import java.security.spec.AlgorithmParameterSpec;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.atomic.AtomicInteger;
import javax.crypto.SecretKey;
import org.bouncycastle.jcajce.provider.asymmetric.ec.KeyPairGeneratorSpi;
import org.bouncycastle.jcajce.provider.keystore.bc.BcKeyStoreSpi;
import org.bouncycastle.jcajce.provider.symmetric.AES;

/**
 * Android's keystore, which Robolectric lacks. The keys stay in memory until the JVM ends. As on some phones,
 * no new secret key can have more than 128 bits.
 */
public final class Keystore extends Provider {
  static final Map<String, Key> KEYS = new ConcurrentHashMap<>();
  /** How many of the next calls fail. As before Android 12, the keystore then seems to contain no keys. */
  static final AtomicInteger FAILURES = new AtomicInteger();

  private static boolean fails() {
    return FAILURES.getAndUpdate(left -> Math.max(0, left - 1)) > 0;
  }

  Keystore() {
    super("AndroidKeyStore", "1", "keys in memory");
    put("KeyStore.AndroidKeyStore", Store.class.getName());
    put("KeyGenerator.AES", SecretKeys.class.getName());
    put("KeyPairGenerator.EC", KeyPairs.class.getName());
  }

  public static final class Store extends BcKeyStoreSpi.Std {
    @Override
    public void engineLoad(InputStream file, char[] password) {
    }

    @Override
    public Key engineGetKey(String alias, char[] password) {
      return fails() ? null : KEYS.get(alias);
    }

    @Override
    public void engineDeleteEntry(String alias) throws KeyStoreException {
      if (fails()) throw new KeyStoreException("Failed to delete entry: " + alias);
      KEYS.remove(alias);
    }
  }

  public static final class SecretKeys extends AES.KeyGen {
    private String alias;

    @Override
    protected void engineInit(AlgorithmParameterSpec given, SecureRandom random) {
      alias = ((KeyGenParameterSpec) given).getKeystoreAlias();
      engineInit(((KeyGenParameterSpec) given).getKeySize(), random);
    }

    @Override
    protected SecretKey engineGenerateKey() {
      // Android deletes the old key even if it then can't create the new one.
      KEYS.remove(alias);
      SecretKey key = super.engineGenerateKey();
      if (fails() || key.getEncoded().length > 16) throw new ProviderException("can't create this key");
      KEYS.put(alias, key);
      return key;
    }
  }

  public static final class KeyPairs extends KeyPairGeneratorSpi.EC {
    private String alias;

    @Override
    public void initialize(AlgorithmParameterSpec given, SecureRandom random)
        throws InvalidAlgorithmParameterException {
      alias = ((KeyGenParameterSpec) given).getKeystoreAlias();
      super.initialize(((KeyGenParameterSpec) given).getAlgorithmParameterSpec(), random);
    }

    @Override
    public KeyPair generateKeyPair() {
      KeyPair pair = super.generateKeyPair();
      KEYS.put(alias, pair.getPrivate());
      return pair;
    }
  }
}
