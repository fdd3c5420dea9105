package registrar.host;

import java.util.HashSet;
import java.util.Iterator;
import java.util.Set;
import okhttp3.HttpUrl;
import org.json.JSONObject;

/**
 * All servers in the settings. The host connects to no others, except for pictures. A setting can contain
 * several servers, separated by commas.
 */
final class Servers {
  private final Set<String> known = new HashSet<>();

  Servers(JSONObject settings) {
    for (Iterator<String> names = settings.keys(); names.hasNext();)
      for (String value : settings.optString(names.next()).split(",")) add(value);
  }

  private void add(String value) {
    try {
      HttpUrl address = address(value);
      known.add(origin(address));
      known.add(address.host());
    } catch (Fault noAddress) {
      known.add(value);
    }
  }

  /**
   * A web-socket address (`ws:`) counts as the address of its web server (`http:`). Isn't in `Http`, because
   * the app needs addresses at its start, and would have to wait until `Http` has created its client.
   */
  static HttpUrl address(String url) throws Fault {
    HttpUrl address = HttpUrl.parse(url.replaceFirst("^ws", "http"));
    if (address == null) throw new Fault("failed", "no address of the web: " + url);
    return address;
  }

  String known(String server) throws Fault {
    if (known.contains(server)) return server;
    throw new Fault("refused", "the settings name no server \"" + server + "\"");
  }

  HttpUrl known(HttpUrl address) throws Fault {
    known(origin(address));
    return address;
  }

  private static String origin(HttpUrl address) {
    return address.resolve("/").toString();
  }
}
