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

/** The host's end of the bridge. The page's is `src/platform/bridge.ts`, which tells the form of messages. */
public final class Bridge {
  /** Answers what JSON can carry, or a CompletionStage of it. */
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
  /** Bytes that have come ahead of their call, by the numbers that stand for them there. */
  private final Map<Long, ByteArrayOutputStream> ahead = new ConcurrentHashMap<>();
  private final AtomicLong lastBytes = new AtomicLong();
  private final List<Runnable> farewells = new ArrayList<>();
  /** What nobody has heard yet; none while somebody listens. */
  private List<JSONObject> early = new ArrayList<>();

  public Bridge(Page page) {
    this.page = page;
  }

  /** Calls on the same lane are begun in the order in which the page makes them. */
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
      // Also for want of memory, or of what an older phone doesn't have: the app goes on.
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
    // The page that had called may be gone.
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

  /** Bytes go ahead in pieces: as one text, a photo would need many times its size. */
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

  /** What happens before anybody listens waits: a link may have started the app. */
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

  /** Takes away what a page has opened when the page goes. */
  public void onLeave(Runnable farewell) {
    farewells.add(farewell);
  }

  /** The page is gone; another may come. */
  public void leave() {
    synchronized (this) {
      if (early == null) early = new ArrayList<>();
    }
    List<Task> left = new ArrayList<>(running.values());
    running.clear();
    ahead.clear();
    for (Task task : left) task.fail(new Fault("aborted", "the page is gone"));
    for (Runnable farewell : farewells) farewell.run();
  }
}
