package registrar.host;

import java.io.File;
import java.util.concurrent.Executor;
import java.util.concurrent.Executors;
import java.util.concurrent.LinkedBlockingQueue;
import java.util.concurrent.ThreadPoolExecutor;
import java.util.concurrent.TimeUnit;
import okhttp3.HttpUrl;
import org.json.JSONObject;

/** The host calls that don't need the screen. */
public final class CommonCalls {
  /** Runs each call in a thread of its own, because servers may be slow. */
  public static final Executor WIDE = Executors.newCachedThreadPool(CommonCalls::thread);
  /** Runs file operations one after another, so that the later of two writes wins. */
  private static final Executor DISK = lane();
  /** Sends the texts of web-sockets in the order in which the page sends them. */
  private static final Executor TEXTS = lane();

  private CommonCalls() {
  }

  /** Returns an executor that runs its tasks one after another. Its thread ends after ten idle seconds. */
  public static Executor lane() {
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
    bridge.on(WIDE, "showAtApi", (page, task) -> ApiPage.show(settings, page.getString("html")));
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
    bridge.on(WIDE, "http", (request, task) -> {
      HttpUrl address = servers.known(Servers.address(request.getString("url")));
      return Exchange.send(address, request, task);
    });
    bridge.on(WIDE, "picture", (query, task) -> Http.picture(query.getString("url"), task));

    Sockets sockets = new Sockets(bridge);
    bridge.on(WIDE, "openSocket", (request, task) -> {
      HttpUrl address = servers.known(Servers.address(request.getString("url")));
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
