package registrar.host;

import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.net.Proxy;
import java.net.ProxySelector;
import java.net.SocketAddress;
import java.net.URI;
import java.util.Collections;
import java.util.List;
import java.util.concurrent.Executors;
import java.util.concurrent.TimeUnit;
import okhttp3.Call;
import okhttp3.ConnectionPool;
import okhttp3.Dispatcher;
import okhttp3.Headers;
import okhttp3.HttpUrl;
import okhttp3.OkHttpClient;
import okhttp3.Protocol;
import okhttp3.Request;
import okhttp3.Response;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;

/** The app's HTTP client, made with OkHttp. `Exchange` sends the requests to the servers of the registrar. */
final class Http {
  /**
   * Many servers close a connection that was idle for five seconds. A request sent at that moment would be
   * lost, so idle connections are closed earlier.
   */
  private static final int IDLE_MS = 4_000;
  /**
   * In bytes, after unpacking. Replies of the registrar are much shorter: a list has a few hundred thousand
   * bytes, a document a few million.
   */
  private static final int LONGEST_BODY = 1 << 24;
  private static final int PICTURE_MS = 30_000;

  /**
   * Asks the system for each address, because Android can replace its selector while the app runs. As in
   * browsers, the phone itself needs no proxy: with a USB cable, the sandbox is at 127.0.0.1.
   */
  private static final ProxySelector PROXIES = new ProxySelector() {
    @Override
    public List<Proxy> select(URI address) {
      boolean isHere = address.getHost().matches("localhost|127(\\.\\d+){3}|\\[::1]");
      return isHere ? Collections.singletonList(Proxy.NO_PROXY) : getDefault().select(address);
    }

    @Override
    public void connectFailed(URI address, SocketAddress proxy, IOException error) {
      getDefault().connectFailed(address, proxy, error);
    }
  };

  /**
   * By default, OkHttp follows redirects, and sends a request again after some failures. But a payment must
   * never be sent twice.
   *
   * Uses only HTTP/1.1: after a change of the network, all requests of HTTP/2 would wait on the same dead
   * connection. Has no time limits of its own, because `Task` has them.
   */
  static final OkHttpClient CLIENT =
      new OkHttpClient.Builder()
          .protocols(Collections.singletonList(Protocol.HTTP_1_1))
          .connectionPool(new ConnectionPool(Integer.MAX_VALUE, IDLE_MS, TimeUnit.MILLISECONDS))
          .proxySelector(PROXIES)
          .followRedirects(false)
          .retryOnConnectionFailure(false)
          .connectTimeout(0, TimeUnit.MILLISECONDS)
          .readTimeout(0, TimeUnit.MILLISECONDS)
          .writeTimeout(0, TimeUnit.MILLISECONDS)
          .dispatcher(new Dispatcher(Executors.newCachedThreadPool(Http::socketThread)))
          .build();
  private static final OkHttpClient PICTURES = CLIENT.newBuilder()
                                                   .followRedirects(true)
                                                   .retryOnConnectionFailure(true)
                                                   .callTimeout(PICTURE_MS, TimeUnit.MILLISECONDS)
                                                   .build();

  private Http() {
  }

  /**
   * Returns a thread for a web-socket. OkHttp reports each error and then throws it again, which would end the
   * app. Such errors come from a damaged reply, or if the user denies the network to this app.
   */
  private static Thread socketThread(Runnable run) {
    Thread thread = new Thread(run, "web-socket");
    thread.setDaemon(true);
    thread.setUncaughtExceptionHandler((ended, error) -> {});
    return thread;
  }

  /** Returns a request with the headers of a call. */
  static Request.Builder request(HttpUrl address, JSONObject input) throws Fault, JSONException {
    Headers.Builder headers = new Headers.Builder();
    JSONArray pairs = input.getJSONArray("headers");
    for (int i = 0; i < pairs.length(); i++) {
      String name = pairs.getJSONArray(i).getString(0);
      String value = pairs.getJSONArray(i).getString(1);
      // OkHttp would accept a line break in a value, which adds another header.
      if (!name.matches("[\\w!#$%&'*+.^`|~-]+") || !value.matches("[^\\x00-\\x08\\x0a-\\x1f\\x7f]*"))
        throw new Fault("failed", "no header: " + name);
      headers.addUnsafeNonAscii(name, value);
    }
    return new Request.Builder().url(address).headers(headers.build());
  }

  /**
   * Loads a picture and follows redirects. Replies that aren't pictures are never returned, because the page
   * can ask for any address.
   */
  static Object picture(String url, Task task) throws IOException {
    Request request = new Request.Builder().url(Servers.address(url)).header("Accept", "image/*").build();
    Call call = PICTURES.newCall(request);
    task.hold(call::cancel);
    try (Response reply = call.execute()) {
      String type = reply.header("Content-Type", "");
      if (reply.isSuccessful() && type.startsWith("image/")) return read(reply.body().byteStream());
      throw new IOException(url + " is no picture: " + type);
    }
  }

  /** Reads all data up to the end of the stream. Throws if there is too much. */
  static byte[] read(InputStream in) throws IOException {
    ByteArrayOutputStream bytes = new ByteArrayOutputStream();
    byte[] part = new byte[1 << 14];
    for (int count = in.read(part); count >= 0; count = in.read(part)) {
      bytes.write(part, 0, count);
      if (bytes.size() > LONGEST_BODY) throw new IOException("a reply without an end");
    }
    return bytes.toByteArray();
  }
}
