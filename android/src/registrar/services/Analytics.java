package registrar.services;

import org.json.JSONObject;

/** Counts what users do. */
public interface Analytics {
  /** Takes androidKey and channel. */
  void start(JSONObject app);

  void count(String event, JSONObject values);
}
