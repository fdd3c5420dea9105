package registrar.host;

import java.io.Closeable;
import java.io.IOException;
import java.util.concurrent.Future;
import java.util.concurrent.ScheduledThreadPoolExecutor;
import java.util.concurrent.TimeUnit;

/** A call while it runs. Who ends it first decides its answer, and a failure closes what it holds open. */
public final class Task {
  interface Caller {
    void take(Object output, Fault fault);
  }

  static final ScheduledThreadPoolExecutor CLOCK = new ScheduledThreadPoolExecutor(1, run -> {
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
  private long patience;
  private String impatient;
  private Future<?> alarm;
  private Future<?> lastAlarm;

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
      if (lastAlarm != null) lastAlarm.cancel(false);
      left = fault == null ? null : open;
    }
    close(left);
    caller.take(output, fault);
  }

  /** Closes it when the task fails, and at once when it already has ended. */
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
   * From now on, the task fails so when nothing goes on for this long. One that has ended goes no further.
   */
  synchronized void limit(long ms, String fault) throws Fault {
    if (ended) throw new Fault("aborted", "the task has ended");
    patience = ms;
    impatient = fault;
    goesOn();
  }

  synchronized void goesOn() {
    if (alarm != null) alarm.cancel(false);
    if (!ended) alarm = CLOCK.schedule(() -> giveUp(impatient), patience, TimeUnit.MILLISECONDS);
  }

  /** From now on, the task fails so after this long, whatever goes on. The first limit of this kind counts. */
  synchronized void limitAll(long ms, String fault) {
    if (!ended && lastAlarm == null)
      lastAlarm = CLOCK.schedule(() -> giveUp(fault), ms, TimeUnit.MILLISECONDS);
  }

  /** Nothing goes on meanwhile: who hears "never connected" can rely on it. */
  private synchronized void giveUp(String fault) {
    fail(new Fault(fault, fault));
  }

  static void close(Closeable open) {
    try {
      if (open != null) open.close();
    } catch (IOException e) {
      // It is closed all the same.
    }
  }
}
