package registrar.host;

import java.io.IOException;
import java.net.InetAddress;
import java.net.InetSocketAddress;
import java.net.Socket;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.Map;
import java.util.concurrent.CompletionService;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.CopyOnWriteArrayList;
import java.util.concurrent.ExecutionException;
import java.util.concurrent.ExecutorCompletionService;
import java.util.concurrent.Future;
import java.util.concurrent.TimeUnit;

/**
 * Connects to a host name that has several IP addresses. Some of them may not respond, so it tries them in
 * parallel and takes the first connection that succeeds.
 */
final class Search {
  /** How long to wait for one address before the next one is tried too. */
  private static final int ALONE_MS = 250;
  /** The address of the last successful connection to each host. It is tried first. */
  private static final Map<String, InetAddress> FOUND = new ConcurrentHashMap<>();

  private final int port;
  private final int connectMs;
  private final Task task;
  private final List<Socket> tried = new CopyOnWriteArrayList<>();
  private final CompletionService<Socket> ends = new ExecutorCompletionService<>(CommonCalls.WIDE);

  Search(int port, int connectMs, Task task) {
    this.port = port;
    this.connectMs = connectMs;
    this.task = task;
  }

  Socket at(String host) throws IOException, InterruptedException {
    List<InetAddress> addresses = new ArrayList<>(Arrays.asList(InetAddress.getAllByName(host)));
    InetAddress last = FOUND.get(host);
    if (addresses.remove(last)) addresses.add(0, last);

    IOException why = null;
    for (int ended = 0; ended < addresses.size();) {
      if (tried.size() < addresses.size()) tryAt(new InetSocketAddress(addresses.get(tried.size()), port));
      boolean more = tried.size() < addresses.size();
      Future<Socket> end = more ? ends.poll(ALONE_MS, TimeUnit.MILLISECONDS) : ends.take();
      if (end == null) continue;
      ended++;
      try {
        Socket socket = end.get();
        FOUND.put(host, socket.getInetAddress());
        task.hold(socket);
        for (Socket other : tried)
          if (other != socket) Task.close(other);
        return socket;
      } catch (ExecutionException e) {
        Throwable cause = e.getCause();
        why = cause instanceof IOException ? (IOException) cause : new IOException(cause);
      }
    }
    throw why;
  }

  private void tryAt(InetSocketAddress place) {
    Socket socket = new Socket();
    tried.add(socket);
    task.hold(() -> tried.forEach(Task::close));
    ends.submit(() -> {
      socket.connect(place, connectMs);
      return socket;
    });
  }
}
