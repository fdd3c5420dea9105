package registrar.host;

import java.io.Closeable;
import java.io.IOException;
import java.util.concurrent.Future;
import java.util.concurrent.ScheduledThreadPoolExecutor;
import java.util.concurrent.TimeUnit;

/** A running call. Only its first result or failure counts. When it fails, it closes its open connection. */
public final class Task {
  interface Caller {
    void take(Object output, Fault fault);
  }

  private static final ScheduledThreadPoolExecutor CLOCK = new ScheduledThreadPoolExecutor(1, run -> {
    Thread thread = new Thread(run, "clock");
    thread.setDaemon(true);
    return thread;
  });

  static {
    CLOCK.setRemoveOnCancelPolicy(true);
  }

  private final Caller caller;
  private boolean ended;
  private Closeable open;
  private Future<?> alarm;
  /** The fault of the current time limit. */
  private Fault late;

  Task(Caller caller) {
    this.caller = caller;
  }

  public void done(Object output) {
    end(output, null);
  }

  public void fail(Fault fault) {
    end(null, fault);
  }

  private void end(Object output, Fault fault) {
    Closeable left;
    synchronized (this) {
      if (ended) return;
      ended = true;
      if (alarm != null) alarm.cancel(false);
      left = fault == null ? null : open;
    }
    close(left);
    caller.take(output, fault);
  }

  /**
   * Remembers a connection, to close it if the task fails. Closes it at once if the task has already ended.
   */
  void hold(Closeable open) {
    synchronized (this) {
      if (!ended) {
        this.open = open;
        return;
      }
    }
    close(open);
  }

  /**
   * Sets the time limit in place of the previous one: the task fails with `fault` after `ms` milliseconds.
   * Throws if the task has already ended.
   */
  synchronized void limit(long ms, String fault) throws Fault {
    if (ended) throw new Fault("aborted", "the task has ended");
    if (alarm != null) alarm.cancel(false);
    Fault next = new Fault(fault, fault);
    late = next;
    alarm = CLOCK.schedule(() -> giveUp(next), ms, TimeUnit.MILLISECONDS);
  }

  /**
   * Synchronized with `limit`, which is called before a request is sent. So after a "connect-timeout", the
   * request can't be sent any more, and a request that was sent can't end with a "connect-timeout".
   */
  private synchronized void giveUp(Fault fault) {
    if (fault == late) fail(fault);
  }

  private static void close(Closeable open) {
    try {
      if (open != null) open.close();
    } catch (IOException e) {
      // The connection is closed even if this fails.
    }
  }
}
