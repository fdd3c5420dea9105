package registrar.host;

import java.io.File;
import java.util.concurrent.Executor;
import java.util.concurrent.Executors;
import java.util.concurrent.LinkedBlockingQueue;
import java.util.concurrent.ThreadPoolExecutor;
import java.util.concurrent.TimeUnit;
import org.json.JSONObject;

/** The calls that need nothing of a phone but what is handed to them. */
public final class CommonCalls {
  /** Servers may be slow, so each call has a thread of its own. */
  public static final Executor WIDE = Executors.newCachedThreadPool(CommonCalls::thread);
  /** Of two writes the later one stays. */
  private static final Executor DISK = lane();
  /** Texts arrive in the order in which they were sent. */
  private static final Executor TEXTS = lane();

  private CommonCalls() {
  }

  /** Runs one thing after another, on a thread that ends when it has rested for a while. */
  static Executor lane() {
    return new ThreadPoolExecutor(
        0, 1, 10, TimeUnit.SECONDS, new LinkedBlockingQueue<>(), CommonCalls::thread);
  }

  private static Thread thread(Runnable run) {
    Thread thread = new Thread(run, "host");
    thread.setDaemon(true);
    return thread;
  }

  public static void answer(
      Bridge bridge, JSONObject settings, File documents, Databases databases, Vault vault, Keys keys) {
    bridge.on(WIDE, "settings", (input, task) -> settings);
    answerNetwork(bridge, new Servers(settings));

    bridge.on(DISK, "readFile", (file, task) -> Documents.read(place(documents, file)));
    bridge.on(DISK, "writeFile", (file, task) -> {
      Documents.replace(place(documents, file), Json.bytes(file, "bytes"));
      return null;
    });
    bridge.on(DISK, "deleteFile", (file, task) -> {
      place(documents, file).delete();
      return null;
    });
    bridge.on(DISK, "sql", (job, task) -> databases.run(job));
    bridge.on(DISK, "hasDatabase", (database, task) -> databases.has(database.getString("file")));
    bridge.on(DISK, "deleteDatabase", (database, task) -> databases.delete(database.getString("file")));
    bridge.on(DISK, "readSecret", (secret, task) -> vault.read(secret.getString("name")));
    bridge.on(
        DISK, "writeSecret", (secret, task) -> vault.write(secret.getString("name"), secret.get("value")));
    bridge.on(DISK, "createKey", (job, task) -> keys.create(job));
    bridge.on(DISK, "signWithKey", (job, task) -> keys.sign(job));
    bridge.on(DISK, "deleteKey", (job, task) -> keys.delete(job));
  }

  private static void answerNetwork(Bridge bridge, Servers servers) {
    Http http = new Http();
    bridge.on(WIDE, "http", (request, task) -> {
      Address address = servers.known(Address.of(request.getString("url")));
      return http.exchange(address, request, task);
    });
    bridge.on(WIDE, "picture", (query, task) -> http.picture(query.getString("url"), task));

    Sockets sockets = new Sockets(bridge);
    bridge.on(WIDE, "openSocket", (request, task) -> {
      Address address = servers.known(Address.of(request.getString("url")));
      return sockets.open(address, request, task);
    });
    bridge.on(TEXTS, "sendToSocket",
        (message, task) -> sockets.send(message.getInt("socket"), message.getString("text")));
    bridge.on(TEXTS, "closeSocket", (end, task) -> sockets.close(end.getInt("socket")));

    bridge.on(WIDE, "clockOffset", (query, task) -> {
      String server = servers.known(query.getString("server"));
      return Network.clockOffset(server, query.getInt("timeoutMs"), task);
    });
    bridge.on(WIDE, "networkInterfaces", (input, task) -> Network.interfaces());
    bridge.on(WIDE, "lookUp", (query, task) -> Network.lookUp(servers.known(query.getString("name"))));
    bridge.on(WIDE, "certificate", (query, task) -> {
      String name = servers.known(query.getString("name"));
      return Network.certificate(name, query.getInt("port"), query.getInt("connectMs"), task);
    });
  }

  private static File place(File documents, JSONObject file) throws Exception {
    return Documents.below(documents, file.getString("path"));
  }
}
