package registrar.host;

import java.io.ByteArrayOutputStream;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.Base64;
import java.util.List;
import java.util.Map;
import java.util.concurrent.CompletionStage;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.Executor;
import java.util.concurrent.atomic.AtomicLong;
import org.json.JSONException;
import org.json.JSONObject;

/** The host's end of the bridge. The page's end is `src/platform/bridge.ts`, which describes the messages. */
public final class Bridge {
  /** Returns a value that JSON can represent, or a CompletionStage of one. */
  public interface Call {
    Object answer(JSONObject input, Task task) throws Exception;
  }

  public interface Page {
    void take(String message);
  }

  private interface Start {
    void with(JSONObject input, Task task);
  }

  private static final int LONGEST_PIECE = 3 << 16;

  private final Page page;
  private final Map<String, Start> calls = new ConcurrentHashMap<>();
  private final Map<Long, Task> running = new ConcurrentHashMap<>();
  /**
   * Byte arrays that have arrived before the call that contains them. The keys are their numbers in the call.
   */
  private final Map<Long, ByteArrayOutputStream> ahead = new ConcurrentHashMap<>();
  private final AtomicLong lastBytes = new AtomicLong();
  private final List<Runnable> farewells = new ArrayList<>();
  /** Events that are kept until the page listens. Null while the page is listening. */
  private List<JSONObject> early = new ArrayList<>();

  public Bridge(Page page) {
    this.page = page;
  }

  /** Adds a call. Calls with the same executor start in the order in which the page makes them. */
  public void on(Executor lane, String name, Call call) {
    calls.put(name, (input, task) -> lane.execute(() -> run(call, input, task)));
  }

  private static void run(Call call, JSONObject input, Task task) {
    try {
      Object output = call.answer(input, task);
      if (output instanceof CompletionStage)
        ((CompletionStage<?>) output).whenComplete((late, error) -> end(task, late, error));
      else task.done(output);
    } catch (Throwable e) {
      // Also catches errors, such as too little memory or a class that an older phone lacks. Only the call
      // fails then, and the app keeps running.
      end(task, null, e);
    }
  }

  private static void end(Task task, Object output, Throwable error) {
    if (error == null) task.done(output);
    else task.fail(error instanceof Fault ? (Fault) error : new Fault("failed", error));
  }

  public void receive(String message) throws JSONException {
    JSONObject call = new JSONObject(message);
    if (call.has("piece")) {
      byte[] piece = Base64.getDecoder().decode(call.getString("piece"));
      ahead.computeIfAbsent(call.getLong("bytes"), number -> new ByteArrayOutputStream())
          .write(piece, 0, piece.length);
      return;
    }
    Json.replace(call, this::arrived);
    long id = call.getLong("id");
    String name = call.optString("name");
    if (name.equals("listen")) {
      listen();
      return;
    }
    if (name.isEmpty()) {
      Task task = running.get(id);
      if (task != null) task.fail(new Fault("aborted", "aborted"));
      return;
    }
    Task task = new Task((output, fault) -> answer(id, output, fault));
    running.put(id, task);
    Start start = calls.get(name);
    if (start == null) task.fail(new Fault("refused", "this host has no \"" + name + "\""));
    else start.with(call.optJSONObject("input"), task);
  }

  private Object arrived(Object value) {
    if (!(value instanceof JSONObject) || !((JSONObject) value).has("$bytes")) return value;
    ByteArrayOutputStream bytes = ahead.remove(((JSONObject) value).optLong("$bytes"));
    return bytes == null ? new byte[0] : bytes.toByteArray();
  }

  private void answer(long id, Object output, Fault fault) {
    // Null if the page that made the call was closed.
    if (running.remove(id) == null) return;
    if (fault != null) say(Json.of("id", id, "fault", fault.name, "message", fault.getMessage()));
    else {
      try {
        say(Json.of("id", id, "output", output));
      } catch (OutOfMemoryError e) {
        say(Json.of("id", id, "fault", "failed", "message", e.toString()));
      }
    }
  }

  private void say(JSONObject message) {
    try {
      page.take(Json.replace(message, this::sent).toString());
    } catch (JSONException e) {
      throw new IllegalArgumentException(e);
    }
  }

  /**
   * Sends a byte array in pieces before its message. As a single text, a photo would need many times its size
   * in memory.
   */
  private Object sent(Object value) {
    if (!(value instanceof byte[])) return value;
    byte[] bytes = (byte[]) value;
    long number = lastBytes.incrementAndGet();
    for (int from = 0; from < bytes.length; from += LONGEST_PIECE) {
      byte[] piece = Arrays.copyOfRange(bytes, from, Math.min(bytes.length, from + LONGEST_PIECE));
      page.take(Json.of("bytes", number, "piece", Base64.getEncoder().encodeToString(piece)).toString());
    }
    return Json.of("$bytes", number);
  }

  /**
   * Sends an event to the page. Events are kept until the page listens, such as the link that started the
   * app.
   */
  public synchronized void tell(String type, Object... namesAndValues) {
    JSONObject event = Json.of(namesAndValues);
    try {
      event.put("type", type);
    } catch (JSONException e) {
      throw new IllegalArgumentException(e);
    }
    if (early == null) send(event);
    else early.add(event);
  }

  private synchronized void listen() {
    List<JSONObject> missed = early;
    early = null;
    if (missed != null)
      for (JSONObject event : missed) send(event);
  }

  private void send(JSONObject event) {
    say(Json.of("event", event));
  }

  public synchronized boolean isHeard() {
    return early == null;
  }

  /** Adds a callback that runs when the page is closed, to release what the page has opened. */
  public void onLeave(Runnable farewell) {
    farewells.add(farewell);
  }

  /** Called when the page is closed or reloads. Another page may follow. */
  public void leave() {
    synchronized (this) {
      if (early == null) early = new ArrayList<>();
    }
    List<Task> left = new ArrayList<>(running.values());
    running.clear();
    for (Task task : left) task.fail(new Fault("aborted", "the page is gone"));
    for (Runnable farewell : farewells) farewell.run();
  }
}
