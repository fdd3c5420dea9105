package registrar.host;

import java.io.ByteArrayInputStream;
import java.io.IOException;
import java.net.InetSocketAddress;
import java.net.Proxy;
import java.net.Socket;
import java.net.SocketTimeoutException;
import java.util.concurrent.TimeUnit;
import java.util.zip.GZIPInputStream;
import okhttp3.Call;
import okhttp3.ConnectionPool;
import okhttp3.EventListener;
import okhttp3.Handshake;
import okhttp3.HttpUrl;
import okhttp3.Interceptor;
import okhttp3.MediaType;
import okhttp3.Request;
import okhttp3.RequestBody;
import okhttp3.Response;
import okio.BufferedSink;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;

/**
 * Sends a request once, and reads the reply. Watches the connection, because the fault says whether the
 * server may have received the request.
 */
class Exchange extends EventListener implements Interceptor {
  /** Keeps no connections, so each request opens its own. */
  static final ConnectionPool NO_POOL = new ConnectionPool(0, 1, TimeUnit.MILLISECONDS);
  /** The time limit for the whole reply, as a multiple of `silentMs`. */
  private static final int SILENCES = 10;
  private static final int PART = 1 << 15;

  private final Task task;
  private final int silentMs;
  /** Whether this request has opened the connection. */
  private volatile boolean isNew;
  private volatile boolean isSecuring;
  private Handshake handshake;
  private boolean isSent;
  private int status;

  private Exchange(Task task, int silentMs) {
    this.task = task;
    this.silentMs = silentMs;
  }

  /** Thrown before a request is sent: its used connection was closed, or only the handshake was needed. */
  private static final class NotSent extends IOException {}

  static Object send(HttpUrl address, JSONObject input, Task task) throws IOException, JSONException {
    int silentMs = input.getInt("silentMs");
    task.limit(input.getInt("connectMs"), "connect-timeout");
    if (!input.optBoolean("ownConnection")) {
      try {
        return new Exchange(task, silentMs).send(address, input, Http.CLIENT.connectionPool());
      } catch (NotSent e) {
        // A new connection is needed.
      }
    }
    return new Exchange(task, silentMs).send(address, input, NO_POOL);
  }

  private Object send(HttpUrl address, JSONObject input, ConnectionPool pool)
      throws IOException, JSONException {
    String method = input.getString("method");
    byte[] body = Json.bytes(input, "body");
    if (body == null && method.equals("POST")) body = new byte[0];
    // Without this header, OkHttp unpacks the reply itself, and fails if the reply is empty.
    Request.Builder request = Http.request(address, input).header("Accept-Encoding", "gzip");
    return run(request.method(method, body == null ? null : new Body(body)).build(), pool);
  }

  /** Connects to a server, but sends nothing. */
  static Handshake shakeHands(HttpUrl server, int connectMs, Task task) throws IOException {
    task.limit(connectMs, "connect-timeout");
    Exchange exchange = new Exchange(task, 0) {
      @Override
      public Response intercept(Chain chain) throws IOException {
        throw new NotSent();
      }
    };
    try {
      exchange.run(new Request.Builder().url(server).build(), NO_POOL);
    } catch (NotSent e) {
      // The connection is complete.
    }
    return exchange.handshake;
  }

  private Object run(Request request, ConnectionPool pool) throws IOException {
    Call call = Http.CLIENT.newBuilder()
                    .connectionPool(pool)
                    .readTimeout(silentMs, TimeUnit.MILLISECONDS)
                    .writeTimeout(silentMs, TimeUnit.MILLISECONDS)
                    .eventListener(this)
                    .addNetworkInterceptor(this)
                    .build()
                    .newCall(request);
    task.hold(call::cancel);
    try (Response reply = call.execute()) {
      byte[] body = Http.read(reply.body().byteStream());
      if (body.length > 0 && reply.header("Content-Encoding", "").equalsIgnoreCase("gzip"))
        body = Http.read(new GZIPInputStream(new ByteArrayInputStream(body)));
      JSONArray headers = new JSONArray();
      for (int i = 0; i < reply.headers().size(); i++)
        headers.put(new JSONArray().put(reply.headers().name(i)).put(reply.headers().value(i)));
      return Json.of("status", status, "reason", reply.message(), "headers", headers, "body", body);
    } catch (Fault | NotSent e) {
      throw e;
    } catch (IOException | SecurityException e) {
      // A SecurityException says that the user denies the network to this app.
      boolean isLate = e instanceof SocketTimeoutException;
      if (isSent) throw new Fault(isLate ? "reply-timeout" : "cut", e);
      throw new Fault(isLate ? "connect-timeout" : isSecuring ? "insecure" : "unreachable", e);
    }
  }

  @Override
  public void connectStart(Call call, InetSocketAddress address, Proxy proxy) {
    isNew = true;
    isSecuring = false;
  }

  @Override
  public void secureConnectStart(Call call) {
    isSecuring = true;
  }

  @Override
  public void secureConnectEnd(Call call, Handshake handshake) {
    this.handshake = handshake;
  }

  /** Called when the connection is complete. */
  @Override
  public Response intercept(Chain chain) throws IOException {
    if (!isNew && !isOpen(chain.connection().socket())) throw new NotSent();
    // Otherwise, the system would send the request only after the server has confirmed the TLS handshake.
    chain.connection().socket().setTcpNoDelay(true);
    limitReply();
    isSent = true;
    Response reply = chain.proceed(chain.request());
    status = reply.code();
    if (status == 101) throw new IOException("the server has changed the protocol");
    // After some other codes, OkHttp would repeat the request.
    return reply.newBuilder().code(200).build();
  }

  /**
   * Whether a used connection can take another request. The server may have closed it, or sent data that no
   * request has asked for. If OkHttp has already read such data, it takes them as the next reply. Only
   * requests with `ownConnection` are safe from this.
   */
  private static boolean isOpen(Socket socket) throws IOException {
    int timeout = socket.getSoTimeout();
    try {
      socket.setSoTimeout(1);
      socket.getInputStream().read();
    } catch (SocketTimeoutException silent) {
      socket.setSoTimeout(timeout);
      return true;
    } catch (IOException e) {
      // The connection is broken.
    }
    socket.close();
    return false;
  }

  private void limitReply() throws Fault {
    task.limit((long) silentMs * SILENCES, "reply-timeout");
  }

  /** Sends the data in parts. The time for the reply begins after the last part that the server has taken. */
  private final class Body extends RequestBody {
    private final byte[] bytes;

    Body(byte[] bytes) {
      this.bytes = bytes;
    }

    @Override
    public MediaType contentType() {
      return null;
    }

    @Override
    public long contentLength() {
      return bytes.length;
    }

    @Override
    public void writeTo(BufferedSink sink) throws IOException {
      for (int from = 0; from < bytes.length; from += PART) {
        sink.write(bytes, from, Math.min(PART, bytes.length - from));
        limitReply();
      }
    }
  }
}
