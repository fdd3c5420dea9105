package registrar.host;

import java.net.IDN;
import java.nio.charset.StandardCharsets;
import java.util.Locale;
import java.util.regex.Matcher;
import java.util.regex.Pattern;

/** A parsed web address. A web-socket address (`ws:`) counts as the address of its web server (`http:`). */
final class Address {
  private static final Pattern FORM = Pattern.compile(
      "(?i)(http|ws)(s?)://(\\[[0-9a-f:.]+]|[^\\s:/?#@\\[\\]\\\\]+)(?::(\\d{1,5}))?([/?][^#]*)?(?:#.*)?");

  final boolean safe;
  final String host;
  final int port;
  final String path;

  private Address(Matcher parts) {
    safe = !parts.group(2).isEmpty();
    host = IDN.toASCII(parts.group(3)).toLowerCase(Locale.ROOT);
    port = parts.group(4) == null ? usualPort() : Integer.parseInt(parts.group(4));
    String rest = parts.group(5) == null ? "" : parts.group(5);
    path = escaped(rest.startsWith("/") ? rest : "/" + rest);
  }

  static Address of(String url) throws Fault {
    Matcher parts = FORM.matcher(url);
    try {
      if (parts.matches()) return new Address(parts);
    } catch (IllegalArgumentException e) {
      // The host name is invalid.
    }
    throw new Fault("failed", "no address of the web: " + url);
  }

  private int usualPort() {
    return safe ? 443 : 80;
  }

  String server() {
    return port == usualPort() ? host : host + ":" + port;
  }

  String origin() {
    return (safe ? "https://" : "http://") + server();
  }

  /**
   * Percent-encodes all characters that aren't visible ASCII, because the first line of a request allows no
   * others.
   */
  private static String escaped(String path) {
    StringBuilder text = new StringBuilder();
    for (byte unit : path.getBytes(StandardCharsets.UTF_8)) {
      if (unit > ' ' && unit < 127 && unit != '"' && unit != '<' && unit != '>') text.append((char) unit);
      else text.append(String.format("%%%02X", unit));
    }
    return text.toString();
  }
}
