package registrar.host;

import java.io.IOException;
import java.net.MalformedURLException;
import java.net.URL;
import java.util.ArrayDeque;
import java.util.Deque;
import java.util.HashMap;
import java.util.Map;
import java.util.concurrent.TimeUnit;
import org.json.JSONException;
import org.json.JSONObject;

/**
 * A simple HTTP client. Other clients follow redirects, keep cookies or repeat a request by themselves. But a
 * payment must never be sent twice.
 */
final class Http {
  /** The time limit for the whole reply, as a multiple of `silentMs`. */
  private static final int SILENCES = 10;
  private static final int PICTURE_MS = 30_000;
  private static final int MOST_REDIRECTS = 20;

  private final Map<String, Deque<Line>> resting = new HashMap<>();

  Object exchange(Address address, JSONObject input, Task task) throws Fault, JSONException {
    byte[] body = Json.bytes(input, "body");
    Request request = new Request(input.getString("method"), address, Json.headers(input), body);
    return exchange(address, request, input.getInt("connectMs"), input.getInt("silentMs"), task).toJson();
  }

  private Reply exchange(Address address, Request request, int connectMs, int silentMs, Task task)
      throws Fault {
    Line line = restingLine(address, task);
    if (line == null) line = Line.open(address, connectMs, task);
    task.limit(silentMs, "reply-timeout");
    try {
      request.send(line.out, task);
      task.limitAll((long) silentMs * SILENCES, "reply-timeout");
      Reply reply = Reply.of(line.in, request.method);
      if (reply.ends) line.close();
      else rest(line);
      return reply;
    } catch (IOException e) {
      throw new Fault("cut", e);
    }
  }

  private Line restingLine(Address address, Task task) {
    while (true) {
      Line line;
      synchronized (resting) {
        Deque<Line> lines = resting.get(address.origin());
        line = lines == null ? null : lines.pollLast();
      }
      if (line == null || line.wakes(task)) return line;
      Task.close(line);
    }
  }

  private void rest(Line line) {
    line.release();
    synchronized (resting) {
      resting.computeIfAbsent(line.server.origin(), origin -> new ArrayDeque<>()).add(line);
    }
    Task.CLOCK.schedule(() -> retire(line), Line.IDLE_MS, TimeUnit.MILLISECONDS);
  }

  private void retire(Line line) {
    synchronized (resting) {
      if (!line.isIdle() || !resting.get(line.server.origin()).remove(line)) return;
    }
    Task.close(line);
  }

  /**
   * Loads a picture and follows redirects. Replies that aren't pictures are never returned, because the page
   * can ask for any address.
   */
  Object picture(String url, Task task) throws Fault, MalformedURLException {
    task.limitAll(PICTURE_MS, "failed");
    try {
      Reply reply = follow(url, task);
      String type = reply.header("Content-Type");
      if (reply.status / 100 == 2 && type.startsWith("image/")) return reply.body;
      throw new Fault("failed", url + " is no picture: " + type);
    } catch (Fault fault) {
      throw new Fault("failed", fault);
    }
  }

  private Reply follow(String url, Task task) throws Fault, MalformedURLException {
    String place = url;
    for (int step = 0; step < MOST_REDIRECTS; step++) {
      Address address = Address.of(place);
      Request request = new Request("GET", address, new String[][] {{"Accept", "image/*"}}, null);
      Reply reply = exchange(address, request, PICTURE_MS, PICTURE_MS, task);
      String location = reply.header("Location");
      if (reply.status / 100 != 3 || location.isEmpty()) return reply;
      place = new URL(new URL(place), location).toString();
    }
    throw new Fault("failed", url + " leads in circles");
  }
}
