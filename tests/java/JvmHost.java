import java.io.BufferedReader;
import java.io.File;
import java.io.IOException;
import java.io.InputStream;
import java.io.InputStreamReader;
import java.io.PrintStream;
import java.net.URI;
import java.nio.charset.StandardCharsets;
import java.security.KeyPair;
import java.security.KeyPairGenerator;
import java.security.PrivateKey;
import java.security.PublicKey;
import java.security.spec.ECGenParameterSpec;
import java.sql.Connection;
import java.sql.DriverManager;
import java.sql.PreparedStatement;
import java.sql.ResultSet;
import java.sql.ResultSetMetaData;
import java.util.Collections;
import java.util.HashMap;
import java.util.Map;
import java.util.Set;
import java.util.TreeSet;
import java.util.concurrent.CompletableFuture;
import javax.crypto.SecretKey;
import javax.crypto.spec.SecretKeySpec;
import javax.net.ssl.SSLContext;
import org.json.JSONObject;
import registrar.host.ApiPage;
import registrar.host.Bridge;
import registrar.host.CommonCalls;
import registrar.host.Databases;
import registrar.host.Documents;
import registrar.host.Json;
import registrar.host.Keys;
import registrar.host.Site;
import registrar.host.Vault;
import registrar.host.WebCookies;

/**
 * Runs the host of the Android app on a plain JVM, for tests. The messages of the bridge are lines on the
 * standard input and output. All permissions are granted and all prompts are confirmed. Java classes replace
 * Android's database and keystore. The app's package must be on the class path.
 */
public final class JvmHost {
  /** Calls whose result doesn't matter in the tests. */
  private static final String[] DEEDS = {"exit", "notify", "clearNotifications", "badge", "authenticate"};

  /**
   * The arguments are the folder for the app's data and, optionally, settings that replace those in the
   * package.
   */
  public static void main(String[] arguments) throws Exception {
    File folder = new File(arguments[0]);
    JSONObject settings =
        new JSONObject(arguments.length > 1 ? arguments[1] : new String(asset("settings.json"), "UTF-8"));
    PrintStream out = new PrintStream(System.out, true, "UTF-8");
    Bridge bridge = new Bridge(out::println);

    SecretKey key = new SecretKeySpec(new byte[16], "AES");
    CommonCalls.answer(bridge, settings, new File(folder, "documents"),
        new Databases(new File(folder, "databases"), Sqlite::new),
        new Vault(new File(folder, "secrets"), () -> key),
        new Keys(new Store(), (texts, signature) -> CompletableFuture.completedFuture(new JSONObject())));
    answer(bridge, "app", Json.of("buildNumber", "100", "versionName", "1.0.0"));
    answer(bridge, "device",
        Json.of("androidId", "0123456789abcdef", "release", "14", "sdk", 34, "brand", "jvm", "id", "jvm",
            "manufacturer", "jvm", "model", "jvm", "name", "jvm", "isPhysical", true));
    answer(bridge, "permission", "granted");
    for (String deed : DEEDS) answer(bridge, deed, new JSONObject());
    // On a phone, the web view asks for these files.
    bridge.on(CommonCalls.WIDE, "siteFile", (query, task) -> siteFile(query.getString("url"), settings));

    // On a phone, the file picker checks each file that another app returns.
    bridge.on(CommonCalls.WIDE, "isForeign", (file, task) -> {
      URI uri = URI.create(file.getString("uri"));
      return Documents.isForeign(uri.getScheme(), uri.getAuthority(), file.getString("own"));
    });

    Cookies cookies = new Cookies();
    WebCookies shared = new WebCookies(cookies);
    bridge.on(CommonCalls.WIDE, "openWeb", (view, task) -> {
      shared.open(view.getJSONArray("cookies"), () -> {});
      return 1;
    });
    bridge.on(CommonCalls.WIDE, "closeWeb", (end, task) -> {
      shared.close();
      return null;
    });
    bridge.on(CommonCalls.WIDE, "webCookies", (query, task) -> String.join(", ", cookies.stored));

    SSLContext.getDefault(); // loads the TLS classes now, because this takes longer than the connect timeout
    BufferedReader in = new BufferedReader(new InputStreamReader(System.in, StandardCharsets.UTF_8));
    for (String line = in.readLine(); line != null; line = in.readLine()) bridge.receive(line);
  }

  private static void answer(Bridge bridge, String name, Object answer) {
    bridge.on(CommonCalls.WIDE, name, (input, task) -> answer);
  }

  private static Object siteFile(String url, JSONObject settings) throws IOException {
    if (!url.startsWith(Site.START)) {
      byte[] page = ApiPage.at(settings, url);
      return page == null
          ? null
          : Json.of("headers", new JSONObject(), "contentType", "text/html", "body", page);
    }
    String asset = Site.asset(URI.create(url).getPath());
    return Json.of(
        "headers", Site.headers(settings), "contentType", Site.type(asset), "body", asset(asset));
  }

  private static byte[] asset(String name) throws IOException {
    try (InputStream file = JvmHost.class.getResourceAsStream("/assets/" + name)) {
      return file.readAllBytes();
    }
  }

  /** The cookies of the web views. The first ones are left over from an app that was killed. */
  private static final class Cookies implements WebCookies.Store {
    final Set<String> stored = new TreeSet<>(Collections.singleton("session=old"));

    @Override
    public void set(String url, String cookie) {
      stored.add(cookie);
    }

    @Override
    public void deleteAll(Runnable then) {
      stored.clear();
      then.run();
    }
  }

  private static final class Store implements Keys.Store {
    private final Map<String, PrivateKey> keys = new HashMap<>();

    @Override
    public PrivateKey get(String alias) {
      return keys.get(alias);
    }

    @Override
    public PublicKey make(String alias) throws Exception {
      KeyPairGenerator generator = KeyPairGenerator.getInstance("EC");
      generator.initialize(new ECGenParameterSpec("secp256r1"));
      KeyPair pair = generator.generateKeyPair();
      keys.put(alias, pair.getPrivate());
      return pair.getPublic();
    }

    @Override
    public void delete(String alias) {
      keys.remove(alias);
    }
  }

  private static final class Sqlite implements Databases.Database {
    private final Connection connection;

    Sqlite(File file) throws Exception {
      connection = DriverManager.getConnection("jdbc:sqlite:" + file);
    }

    @Override
    public void begin() throws Exception {
      connection.setAutoCommit(false);
    }

    @Override
    public void run(String sql, Object[] values, Databases.Rows rows) throws Exception {
      try (PreparedStatement statement = connection.prepareStatement(sql)) {
        for (int i = 0; i < values.length; i++) statement.setObject(i + 1, values[i]);
        if (!statement.execute()) return;
        ResultSet found = statement.getResultSet();
        ResultSetMetaData table = found.getMetaData();
        String[] columns = new String[table.getColumnCount()];
        Object[] row = new Object[columns.length];
        while (found.next()) {
          for (int i = 0; i < columns.length; i++) {
            columns[i] = table.getColumnLabel(i + 1);
            row[i] = found.getObject(i + 1);
          }
          rows.add(columns, row);
        }
      }
    }

    @Override
    public void commit() throws Exception {
      connection.commit();
    }

    @Override
    public void close() throws Exception {
      connection.close();
    }
  }
}
