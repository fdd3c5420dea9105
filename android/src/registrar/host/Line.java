package registrar.host;

import java.io.BufferedInputStream;
import java.io.BufferedOutputStream;
import java.io.Closeable;
import java.io.FilterInputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.net.Socket;
import java.net.SocketTimeoutException;
import javax.net.ssl.SSLParameters;
import javax.net.ssl.SSLSocket;
import javax.net.ssl.SSLSocketFactory;

/** A connection to a server. Nothing of a request leaves before it stands, with https the safe one. */
final class Line implements Closeable {
  /** Many servers end a connection that has rested for five seconds; what is sent then would be lost. */
  static final int IDLE_MS = 4_000;

  final Address server;
  final InputStream in;
  final OutputStream out;
  /** The safe one around the bare one; closing the bare one never waits. */
  private final Socket socket;
  private final Socket bare;
  private Task user;
  private long idleSince;

  static Line open(Address server, int connectMs, Task task) throws Fault {
    task.limit(connectMs, "connect-timeout");
    Socket bare = connect(server.host, server.port, connectMs, task);
    return new Line(server, bare, server.safe ? secure(bare, server.host, server.port) : bare, task);
  }

  private Line(Address server, Socket bare, Socket socket, Task task) throws Fault {
    this.server = server;
    this.bare = bare;
    this.socket = socket;
    user = task;
    try {
      out = new BufferedOutputStream(socket.getOutputStream());
      in = new BufferedInputStream(new Followed(socket.getInputStream()));
    } catch (IOException e) {
      throw new Fault("unreachable", e);
    }
  }

  static Socket connect(String host, int port, int connectMs, Task task) throws Fault {
    try {
      Socket socket = new Search(port, connectMs, task).at(host);
      socket.setTcpNoDelay(true);
      return socket;
    } catch (SocketTimeoutException e) {
      throw new Fault("connect-timeout", e);
    } catch (IOException | InterruptedException e) {
      throw new Fault("unreachable", e);
    }
  }

  /** The device decides whom it trusts. */
  static SSLSocket secure(Socket bare, String host, int port) throws Fault {
    try {
      SSLSocketFactory factory = (SSLSocketFactory) SSLSocketFactory.getDefault();
      SSLSocket socket = (SSLSocket) factory.createSocket(bare, host, port, true);
      SSLParameters parameters = socket.getSSLParameters();
      parameters.setEndpointIdentificationAlgorithm("HTTPS");
      socket.setSSLParameters(parameters);
      socket.startHandshake();
      return socket;
    } catch (IOException e) {
      throw new Fault("insecure", e);
    }
  }

  /** Its task is over. */
  void release() {
    user = null;
    idleSince = System.currentTimeMillis();
  }

  boolean isIdle() {
    long idle = System.currentTimeMillis() - idleSince;
    return idle < 0 || idle >= IDLE_MS;
  }

  /** Whether another request may use it. */
  boolean wakes(Task task) {
    if (isIdle()) return false;
    try {
      socket.setSoTimeout(1);
      in.read();
      return false; // its end, or what nobody has asked for
    } catch (SocketTimeoutException silent) {
      return use(task);
    } catch (IOException e) {
      return false;
    }
  }

  private boolean use(Task task) {
    try {
      socket.setSoTimeout(0);
    } catch (IOException e) {
      return false;
    }
    user = task;
    task.hold(this);
    return true;
  }

  @Override
  public void close() throws IOException {
    bare.close();
  }

  /** Tells the task that the server isn't silent. */
  private final class Followed extends FilterInputStream {
    Followed(InputStream in) {
      super(in);
    }

    @Override
    public int read(byte[] bytes, int from, int length) throws IOException {
      int count = super.read(bytes, from, length);
      if (user != null) user.goesOn();
      return count;
    }
  }
}
