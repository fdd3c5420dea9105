package registrar.host;

import java.util.HashSet;
import java.util.Iterator;
import java.util.Set;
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
      Address address = Address.of(value);
      known.add(address.origin());
      known.add(address.host);
    } catch (Fault noAddress) {
      known.add(value);
    }
  }

  String known(String server) throws Fault {
    if (known.contains(server)) return server;
    throw new Fault("refused", "the settings name no server \"" + server + "\"");
  }

  Address known(Address address) throws Fault {
    known(address.origin());
    return address;
  }
}
