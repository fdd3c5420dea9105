package registrar.host;

import java.util.Iterator;
import java.util.function.UnaryOperator;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;

/** What the page and its host tell each other is JSON, with bytes as they are until they cross the bridge. */
public final class Json {
  private Json() {
  }

  /** An object of names and values in turn. */
  public static JSONObject of(Object... namesAndValues) {
    JSONObject json = new JSONObject();
    try {
      for (int i = 0; i < namesAndValues.length; i += 2) {
        Object value = namesAndValues[i + 1];
        json.put((String) namesAndValues[i], value instanceof byte[] ? value : JSONObject.wrap(value));
      }
    } catch (JSONException e) {
      throw new IllegalArgumentException(e);
    }
    return json;
  }

  /** None where there is no such value. */
  public static byte[] bytes(JSONObject input, String name) {
    return (byte[]) input.opt(name);
  }

  /** Puts what `change` makes of each value in its place, at any depth. */
  static Object replace(Object value, UnaryOperator<Object> change) throws JSONException {
    Object fresh = change.apply(value);
    if (fresh instanceof JSONObject) {
      JSONObject object = (JSONObject) fresh;
      for (Iterator<String> names = object.keys(); names.hasNext();) {
        String name = names.next();
        object.put(name, replace(object.get(name), change));
      }
    } else if (fresh instanceof JSONArray) {
      JSONArray array = (JSONArray) fresh;
      for (int i = 0; i < array.length(); i++) array.put(i, replace(array.get(i), change));
    }
    return fresh;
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
