package registrar.phone;

import android.Manifest;
import android.app.Activity;
import android.app.NotificationManager;
import android.os.Build;
import java.util.HashMap;
import java.util.Map;
import org.json.JSONException;
import org.json.JSONObject;

/** The permissions that the user has given to the app. */
final class Permissions {
  /** Allows access to only some of the photos. */
  private static final String SOME_PHOTOS = "android.permission.READ_MEDIA_VISUAL_USER_SELECTED";
  private static final Map<String, String[]> NAMES = new HashMap<>();

  static {
    name("camera", Manifest.permission.CAMERA);
    name("microphone", Manifest.permission.RECORD_AUDIO);
    // Before Android 13, the system has no permission for photos, only one for all files.
    if (Build.VERSION.SDK_INT >= 33) name("photos", Manifest.permission.READ_MEDIA_IMAGES, SOME_PHOTOS);
    else
      name("photos", Manifest.permission.READ_EXTERNAL_STORAGE, Manifest.permission.WRITE_EXTERNAL_STORAGE);
    name("notifications", Manifest.permission.POST_NOTIFICATIONS);
  }

  private static void name(String name, String... permissions) {
    NAMES.put(name, permissions);
  }

  private final Activity activity;
  private final Visits visits;

  Permissions(Activity activity, Visits visits) {
    this.activity = activity;
    this.visits = visits;
  }

  Object answer(JSONObject query) throws JSONException {
    String name = query.getString("name");
    String state = state(name);
    if (!query.getBoolean("ask") || state.equals("granted")) return state;
    return visits.ask(NAMES.get(name)).thenApply(none -> afterAsking(name));
  }

  private String state(String name) {
    String[] permissions = NAMES.get(name);
    boolean granted = name.equals("notifications")
        ? activity.getSystemService(NotificationManager.class).areNotificationsEnabled()
        : visits.isAllowed(permissions[0]);
    if (granted) return "granted";
    return name.equals("photos") && visits.isAllowed(SOME_PHOTOS) ? "limited" : "denied";
  }

  private String afterAsking(String name) {
    String state = state(name);
    boolean again = activity.shouldShowRequestPermissionRationale(NAMES.get(name)[0]);
    return state.equals("denied") && !again ? "blocked" : state;
  }
}
