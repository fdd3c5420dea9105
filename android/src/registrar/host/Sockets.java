package registrar.host;

import java.io.ByteArrayOutputStream;
import java.io.DataInputStream;
import java.io.IOException;
import java.nio.ByteBuffer;
import java.nio.charset.StandardCharsets;
import java.security.MessageDigest;
import java.security.NoSuchAlgorithmException;
import java.security.SecureRandom;
import java.util.Arrays;
import java.util.Base64;
import java.util.Map;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.CompletionStage;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.Executor;
import java.util.concurrent.TimeUnit;
import java.util.concurrent.atomic.AtomicInteger;
import org.json.JSONException;
import org.json.JSONObject;

/** Web-sockets (RFC 6455) with request headers, which the web-sockets of a web page can't have. */
final class Sockets {
  private static final SecureRandom RANDOM = new SecureRandom();
  private static final String ACCEPTED = "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
  private static final int LONGEST_TEXT = 1 << 26;
  private static final int FAREWELL_MS = 5_000;
  private static final int TEXT = 1, CLOSE = 8, PING = 9, PONG = 10;
  private static final int NO_CODE = 1005, CUT = 1006;

  private final Bridge bridge;
  private final Map<Integer, Talk> open = new ConcurrentHashMap<>();
  private final AtomicInteger lastNumber = new AtomicInteger();

  Sockets(Bridge bridge) {
    this.bridge = bridge;
    bridge.onLeave(() -> {
      for (Talk talk : open.values()) Task.close(talk.line);
      open.clear();
    });
  }

  private static final class Talk {
    final Line line;
    /**
     * Sends the texts of this socket one after another. Each socket has its own executor, so a server that
     * doesn't read can't block the other sockets.
     */
    final Executor lane = CommonCalls.lane();

    Talk(Line line) {
      this.line = line;
    }
  }

  /**
   * Opens a socket. The task gets its result as soon as the socket is open, but this method only returns when
   * the socket is closed.
   */
  Object open(Address address, JSONObject input, Task task) throws Fault, JSONException {
    Line line = greet(address, input, task);
    int number = lastNumber.incrementAndGet();
    open.put(number, new Talk(line));
    task.done(number);
    line.release();
    ByteBuffer farewell = ByteBuffer.allocate(2).putShort((short) CUT);
    try {
      farewell = ByteBuffer.wrap(converse(number, line));
    } catch (IOException e) {
      // The connection was lost, or this side has closed it.
    }
    Task.close(line);
    if (open.remove(number) == null) return null;
    farewell.rewind();
    int code = farewell.remaining() < 2 ? NO_CODE : farewell.getShort() & 0xffff;
    String reason = StandardCharsets.UTF_8.decode(farewell).toString();
    bridge.tell("socket-closed", "socket", number, "code", code, "reason", reason);
    return null;
  }

  private static Line greet(Address address, JSONObject input, Task task) throws Fault, JSONException {
    byte[] random = new byte[16];
    RANDOM.nextBytes(random);
    String key = Base64.getEncoder().encodeToString(random);
    String[][] own = {{"Connection", "Upgrade"}, {"Upgrade", "websocket"}, {"Sec-WebSocket-Version", "13"},
        {"Sec-WebSocket-Key", key}};
    String[][] given = Json.headers(input);
    String[][] headers = Arrays.copyOf(own, own.length + given.length);
    System.arraycopy(given, 0, headers, own.length, given.length);
    Request request = new Request("GET", address, headers, null);
    try {
      task.limitAll(input.getInt("connectMs"), "connect-timeout");
      Line line = Line.open(address, input.getInt("connectMs"), task);
      request.send(line.out, task);
      Reply reply = Reply.head(line.in);
      if (reply.status == 101 && reply.header("Sec-WebSocket-Accept").equals(proof(key))) return line;
      throw new Fault("unreachable", "no web-socket: " + reply.status + " " + reply.reason);
    } catch (IOException e) {
      throw new Fault("unreachable", e);
    } catch (Fault fault) {
      throw fault.name.equals("insecure") ? new Fault("unreachable", fault) : fault;
    }
  }

  private static String proof(String key) {
    try {
      MessageDigest sha1 = MessageDigest.getInstance("SHA-1");
      byte[] digest = sha1.digest((key + ACCEPTED).getBytes(StandardCharsets.US_ASCII));
      return Base64.getEncoder().encodeToString(digest);
    } catch (NoSuchAlgorithmException e) {
      throw new IllegalStateException(e);
    }
  }

  /** Reads messages until the server closes the socket. Returns the content of the server's close message. */
  private byte[] converse(int number, Line line) throws IOException {
    DataInputStream in = new DataInputStream(line.in);
    ByteArrayOutputStream text = new ByteArrayOutputStream();
    while (true) {
      int first = in.readUnsignedByte();
      byte[] content = readContent(in, text.size());
      int kind = first & 0x0f;
      if (kind == PING) write(line, PONG, content);
      if (kind == CLOSE) {
        write(line, CLOSE, content);
        return content;
      }
      if (kind >= CLOSE) continue;
      text.write(content);
      boolean whole = (first & 0x80) != 0;
      if (!whole) continue;
      bridge.tell("socket-text", "socket", number, "text", text.toString("UTF-8"));
      text.reset();
    }
  }

  private static byte[] readContent(DataInputStream in, int before) throws IOException {
    long length = in.readUnsignedByte();
    if (length == 126) length = in.readUnsignedShort();
    else if (length == 127) length = in.readLong();
    // The length is negative if its highest bit is set, which is invalid.
    if (length < 0 || before + length > LONGEST_TEXT) throw new IOException("a text without an end");
    byte[] content = new byte[(int) length];
    in.readFully(content);
    return content;
  }

  private static void write(Line line, int kind, byte[] content) throws IOException {
    int length = content.length;
    ByteBuffer frame = ByteBuffer.allocate(14 + length).put((byte) (0x80 | kind));
    if (length < 126) frame.put((byte) (0x80 | length));
    else if (length < 1 << 16) frame.put((byte) (0x80 | 126)).putShort((short) length);
    else frame.put((byte) (0x80 | 127)).putLong(length);
    byte[] mask = new byte[4];
    RANDOM.nextBytes(mask);
    frame.put(mask);
    for (int i = 0; i < length; i++) frame.put((byte) (content[i] ^ mask[i % 4]));
    synchronized (line) {
      line.out.write(frame.array(), 0, frame.position());
      line.out.flush();
    }
  }

  private static CompletionStage<Void> later(Talk talk, int kind, byte[] content) {
    CompletableFuture<Void> sent = new CompletableFuture<>();
    talk.lane.execute(() -> {
      try {
        write(talk.line, kind, content);
        sent.complete(null);
      } catch (IOException e) {
        sent.completeExceptionally(new Fault("cut", e));
      }
    });
    return sent;
  }

  Object send(int number, String text) throws Fault {
    Talk talk = open.get(number);
    if (talk == null) throw new Fault("unreachable", "the socket is closed");
    return later(talk, TEXT, text.getBytes(StandardCharsets.UTF_8));
  }

  Object close(int number) {
    Talk talk = open.get(number);
    if (talk == null) return null;
    Task.CLOCK.schedule(() -> Task.close(talk.line), FAREWELL_MS, TimeUnit.MILLISECONDS);
    later(talk, CLOSE, new byte[0]);
    return null;
  }
}
