package registrar.host;

import java.io.IOException;
import java.io.OutputStream;
import java.nio.charset.StandardCharsets;

/**
 * An HTTP request. It contains the given headers, and `Host` and `Content-Length` if HTTP needs them. The reply
 * may be compressed.
 */
final class Request {
  private static final int PART = 1 << 15;

  final String method;
  private final StringBuilder head = new StringBuilder();
  private final byte[] body;

  Request(String method, Address address, String[][] headers, byte[] body) throws Fault {
    if (!method.matches("[A-Z]+")) throw new Fault("failed", "no method: " + method);
    this.method = method;
    this.body = body;
    head.append(method).append(' ').append(address.path).append(" HTTP/1.1\r\n");
    boolean named = false;
    for (String[] header : headers) {
      add(header[0], header[1]);
      named |= header[0].equalsIgnoreCase("Host");
    }
    if (!named) add("Host", address.server());
    add("Accept-Encoding", "gzip");
    if (body != null || method.equals("POST"))
      add("Content-Length", String.valueOf(body == null ? 0 : body.length));
  }

  /** Adds a header. Line breaks are refused, so that a value can't add another header. */
  private void add(String name, String value) throws Fault {
    if (!name.matches("[\\w!#$%&'*+.^`|~-]+") || !value.matches("[\\t -~\\x80-\\xff]*"))
      throw new Fault("failed", "no header: " + name);
    head.append(name).append(": ").append(value).append("\r\n");
  }

  void send(OutputStream out, Task task) throws IOException {
    out.write((head + "\r\n").getBytes(StandardCharsets.ISO_8859_1));
    for (int from = 0; body != null && from < body.length; from += PART) {
      out.write(body, from, Math.min(PART, body.length - from));
      task.goesOn();
    }
    out.flush();
  }
}
