package registrar.services;

import org.json.JSONObject;

/** Collects usage statistics. */
public interface Analytics {
  /** `app` contains `androidKey` and `channel`. */
  void start(JSONObject app);

  void count(String event, JSONObject values);
}
