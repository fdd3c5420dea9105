package registrar.host;

import java.util.Iterator;
import java.util.function.UnaryOperator;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;

/**
 * Helpers for the JSON messages between the page and its host. Byte arrays stay byte arrays in these objects
 * until the bridge sends them.
 */
public final class Json {
  private Json() {
  }

  /** Creates an object. The arguments are names and values in turn. */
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

  /** Returns an empty text instead of null. The app shows some of these texts to the user. */
  public static String text(CharSequence text) {
    return text == null ? "" : text.toString();
  }

  /** Returns null if there is no value with this name. */
  public static byte[] bytes(JSONObject input, String name) {
    return (byte[]) input.opt(name);
  }

  /** Replaces each value, at any depth, with the result of `change`. */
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
}
