package registrar.host;

import java.util.Map;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.atomic.AtomicInteger;
import okhttp3.HttpUrl;
import okhttp3.OkHttpClient;
import okhttp3.Response;
import okhttp3.WebSocket;
import okhttp3.WebSocketListener;
import okio.ByteString;
import org.json.JSONException;
import org.json.JSONObject;

/** Web-sockets with request headers, which the web-sockets of a web page can't have. */
final class Sockets {
  private static final int NORMAL = 1000, CUT = 1006;

  private final Bridge bridge;
  private final Map<Integer, WebSocket> open = new ConcurrentHashMap<>();
  private final AtomicInteger lastNumber = new AtomicInteger();

  Sockets(Bridge bridge) {
    this.bridge = bridge;
    bridge.onLeave(() -> {
      for (WebSocket socket : open.values()) socket.cancel();
      open.clear();
    });
  }

  Object open(HttpUrl address, JSONObject input, Task task) throws Fault, JSONException {
    task.limit(input.getInt("connectMs"), "connect-timeout");
    Talk talk = new Talk();
    // Needs a new connection, because the server may have closed a used one.
    OkHttpClient client = Http.CLIENT.newBuilder().connectionPool(Exchange.NO_POOL).build();
    task.hold(client.newWebSocket(Http.request(address, input).build(), talk)::cancel);
    return talk.opened;
  }

  private final class Talk extends WebSocketListener {
    final CompletableFuture<Integer> opened = new CompletableFuture<>();
    private final int number = lastNumber.incrementAndGet();

    @Override
    public void onOpen(WebSocket socket, Response reply) {
      open.put(number, socket);
      opened.complete(number);
    }

    @Override
    public void onMessage(WebSocket socket, String text) {
      bridge.tell("socket-text", "socket", number, "text", text);
    }

    @Override
    public void onMessage(WebSocket socket, ByteString bytes) {
      onMessage(socket, bytes.utf8());
    }

    @Override
    public void onClosing(WebSocket socket, int code, String reason) {
      socket.close(NORMAL, null);
      end(code, reason);
    }

    @Override
    public void onFailure(WebSocket socket, Throwable error, Response reply) {
      opened.completeExceptionally(new Fault("unreachable", error));
      end(CUT, "");
    }

    private void end(int code, String reason) {
      if (open.remove(number) != null)
        bridge.tell("socket-closed", "socket", number, "code", code, "reason", reason);
    }
  }

  Object send(int number, String text) throws Fault {
    WebSocket socket = open.get(number);
    if (socket == null) throw new Fault("unreachable", "the socket is closed");
    if (!socket.send(text)) throw new Fault("cut", "the server doesn't read");
    return null;
  }

  Object close(int number) {
    WebSocket socket = open.get(number);
    if (socket != null) socket.close(NORMAL, null);
    return null;
  }
}
