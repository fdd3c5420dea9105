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

/**
 * A connection to a server. A request is only sent when the connection is complete, with https after the TLS
 * handshake.
 */
final class Line implements Closeable {
  /**
   * Many servers close a connection that was idle for five seconds. A request sent at that moment would be
   * lost, so idle connections are closed earlier.
   */
  static final int IDLE_MS = 4_000;

  final Address server;
  final InputStream in;
  final OutputStream out;
  /**
   * With https, `socket` is the TLS socket on top of `bare`. `close` closes `bare`, because closing a TLS
   * socket can block.
   */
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
    } catch (IOException | InterruptedException | SecurityException e) {
      // A SecurityException says that the phone denies the network to this app.
      throw new Fault("unreachable", e);
    }
  }

  /** Adds TLS to a connection. The device decides which certificates it trusts. */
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

  /** Called when the request is done and the connection becomes idle. */
  void release() {
    user = null;
    idleSince = System.currentTimeMillis();
  }

  boolean isIdle() {
    long idle = System.currentTimeMillis() - idleSince;
    return idle < 0 || idle >= IDLE_MS;
  }

  /** Takes this idle connection for another request. Returns false if it can't be used any more. */
  boolean wakes(Task task) {
    if (isIdle()) return false;
    try {
      socket.setSoTimeout(1);
      in.read();
      return false; // the server has closed the connection, or has sent data that no request has asked for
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

  /** Restarts the idle timeout of the task whenever data arrives. */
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
