package registrar.host;

import java.util.Base64;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;

/** What the page and its host tell each other is JSON; bytes travel in it as Base64. */
public final class Json {
  private Json() {
  }

  /** An object of names and values in turn. */
  public static JSONObject of(Object... namesAndValues) {
    JSONObject json = new JSONObject();
    try {
      for (int i = 0; i < namesAndValues.length; i += 2) {
        Object value = JSONObject.wrap(namesAndValues[i + 1]);
        json.put((String) namesAndValues[i], value);
      }
    } catch (JSONException e) {
      throw new IllegalArgumentException(e);
    }
    return json;
  }

  public static JSONObject bytes(byte[] bytes) {
    return of("$bytes", Base64.getEncoder().encodeToString(bytes));
  }

  /** None where there is no such value. */
  public static byte[] bytes(JSONObject input, String name) throws JSONException {
    JSONObject value = input.optJSONObject(name);
    return value == null ? null : Base64.getDecoder().decode(value.getString("$bytes"));
  }

  /** Names and texts of `Headers`, in turn. */
  static String[][] headers(JSONObject input) throws JSONException {
    JSONArray pairs = input.getJSONArray("headers");
    String[][] headers = new String[pairs.length()][];
    for (int i = 0; i < headers.length; i++) {
      JSONArray pair = pairs.getJSONArray(i);
      headers[i] = new String[] {pair.getString(0), pair.getString(1)};
    }
    return headers;
  }
}
