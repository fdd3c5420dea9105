package registrar.host;

import java.io.ByteArrayInputStream;
import java.io.ByteArrayOutputStream;
import java.io.EOFException;
import java.io.IOException;
import java.io.InputStream;
import java.nio.charset.StandardCharsets;
import java.util.zip.GZIPInputStream;
import org.json.JSONArray;
import org.json.JSONObject;

/** The reply of a server, read from its connection. */
final class Reply {
  /**
   * In bytes, with the unpacked body. Replies of the registrar are much shorter: a list has a few hundred
   * thousand bytes, a document a few million.
   */
  private static final int LONGEST = 1 << 24;
  private static final int LONGEST_HEAD = 1 << 16;

  int status;
  String reason = "";
  final JSONArray headers = new JSONArray();
  byte[] body = {};
  /** Whether the connection can't be used for another request. */
  boolean ends = true;

  private final InputStream in;
  private int length;

  private Reply(InputStream in) {
    this.in = in;
  }

  static Reply of(InputStream in, String method) throws IOException {
    Reply reply = head(in);
    boolean empty = method.equals("HEAD") || reply.status == 204 || reply.status == 304;
    if (!empty) reply.readBody();
    return reply;
  }

  /** Reads a reply without its body. Used for the handshake of a web-socket. */
  static Reply head(InputStream in) throws IOException {
    Reply reply = new Reply(in);
    do reply.readHead();
    while (reply.status >= 100 && reply.status < 200 && reply.status != 101);
    return reply;
  }

  private void readHead() throws IOException {
    String first = line();
    if (!first.matches("(?s)HTTP/1\\.[01] [1-9]\\d\\d( .*)?")) throw new IOException("no HTTP: " + first);
    status = Integer.parseInt(first.substring(9, 12));
    reason = first.length() > 13 ? first.substring(13) : "";
    while (headers.length() > 0) headers.remove(0);
    for (String line = line(); !line.isEmpty(); line = line()) {
      int colon = line.indexOf(':');
      if (length > LONGEST_HEAD) throw new IOException("a head without an end");
      if (colon <= 0) throw new IOException("no header: " + line);
      headers.put(new JSONArray().put(line.substring(0, colon)).put(line.substring(colon + 1).trim()));
    }
    ends = first.startsWith("HTTP/1.0") || header("Connection").equalsIgnoreCase("close");
  }

  /** Returns an empty text if there is no such header. */
  String header(String name) {
    for (int i = 0; i < headers.length(); i++) {
      JSONArray header = headers.optJSONArray(i);
      if (header.optString(0).equalsIgnoreCase(name)) return header.optString(1);
    }
    return "";
  }

  private void readBody() throws IOException {
    ByteArrayOutputStream bytes = new ByteArrayOutputStream();
    String length = header("Content-Length");
    if (header("Transfer-Encoding").equalsIgnoreCase("chunked")) readChunks(bytes);
    else if (!length.isEmpty()) copy(number(length, 10), bytes);
    else {
      ends = true;
      copy(in, bytes);
    }
    body = bytes.toByteArray();
    if (body.length == 0 || !header("Content-Encoding").equalsIgnoreCase("gzip")) return;
    bytes.reset();
    copy(new GZIPInputStream(new ByteArrayInputStream(body)), bytes);
    body = bytes.toByteArray();
  }

  /** Copies all data up to the end of the stream. */
  private void copy(InputStream from, ByteArrayOutputStream bytes) throws IOException {
    byte[] part = new byte[1 << 14];
    for (int count = from.read(part); count >= 0; count = from.read(part)) {
      grow(count);
      bytes.write(part, 0, count);
    }
  }

  private void readChunks(ByteArrayOutputStream bytes) throws IOException {
    for (long size = chunkSize(); size > 0; size = chunkSize()) {
      copy(size, bytes);
      line();
    }
    String trailer = line();
    while (!trailer.isEmpty()) trailer = line();
  }

  private long chunkSize() throws IOException {
    return number(line().split(";")[0].trim(), 16);
  }

  private static long number(String digits, int radix) throws IOException {
    try {
      return Long.parseLong(digits, radix);
    } catch (NumberFormatException e) {
      throw new IOException("no length: " + digits);
    }
  }

  private void copy(long length, ByteArrayOutputStream bytes) throws IOException {
    byte[] part = new byte[1 << 14];
    for (long left = length; left > 0;) {
      int count = in.read(part, 0, (int) Math.min(part.length, left));
      if (count < 0) throw new EOFException("the reply was cut");
      grow(count);
      bytes.write(part, 0, count);
      left -= count;
    }
  }

  /** Counts all bytes of the reply, including its headers. Throws if there are too many. */
  private void grow(int count) throws IOException {
    length += count;
    if (length > LONGEST) throw new IOException("a reply without an end");
  }

  private String line() throws IOException {
    ByteArrayOutputStream line = new ByteArrayOutputStream();
    for (int unit = in.read(); unit != '\n'; unit = in.read()) {
      if (unit < 0) throw new EOFException("the connection was cut");
      if (line.size() == LONGEST_HEAD) throw new IOException("a line without an end");
      grow(1);
      line.write(unit);
    }
    String text = new String(line.toByteArray(), StandardCharsets.ISO_8859_1);
    return text.endsWith("\r") ? text.substring(0, text.length() - 1) : text;
  }

  JSONObject toJson() {
    return Json.of("status", status, "reason", reason, "headers", headers, "body", body);
  }
}
