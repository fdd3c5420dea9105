package registrar.phone;

import android.Manifest;
import android.app.Activity;
import android.app.NotificationManager;
import android.content.pm.PackageManager;
import android.os.Build;
import java.util.HashMap;
import java.util.Map;

/** What the user allows the app. */
final class Permissions {
  private static final Map<String, String[]> NAMES = new HashMap<>();

  static {
    NAMES.put("camera", new String[] {Manifest.permission.CAMERA});
    NAMES.put("microphone", new String[] {Manifest.permission.RECORD_AUDIO});
    NAMES.put(
        "storage",
        new String[] {
          Manifest.permission.READ_EXTERNAL_STORAGE, Manifest.permission.WRITE_EXTERNAL_STORAGE
        });
    NAMES.put(
        "photos",
        Build.VERSION.SDK_INT < 33
            ? NAMES.get("storage")
            : new String[] {
              Manifest.permission.READ_MEDIA_IMAGES, "android.permission.READ_MEDIA_VISUAL_USER_SELECTED"
            });
    NAMES.put("notifications", new String[] {Manifest.permission.POST_NOTIFICATIONS});
  }

  private final Activity activity;
  private final Visits visits;

  Permissions(Activity activity, Visits visits) {
    this.activity = activity;
    this.visits = visits;
  }

  Object answer(String name, boolean ask) {
    String state = state(name);
    boolean asked = name.equals("notifications") && Build.VERSION.SDK_INT < 33;
    if (!ask || state.equals("granted") || asked) return state;
    return visits.ask(NAMES.get(name)).thenApply(none -> afterAsking(name));
  }

  private String state(String name) {
    if (name.equals("notifications"))
      return activity.getSystemService(NotificationManager.class).areNotificationsEnabled()
          ? "granted"
          : "denied";
    String[] permissions = NAMES.get(name);
    if (has(permissions[0])) return "granted";
    return name.equals("photos") && has(permissions[permissions.length - 1]) ? "limited" : "denied";
  }

  private String afterAsking(String name) {
    String state = state(name);
    boolean again = activity.shouldShowRequestPermissionRationale(NAMES.get(name)[0]);
    return state.equals("denied") && !again ? "blocked" : state;
  }

  private boolean has(String permission) {
    return activity.checkSelfPermission(permission) == PackageManager.PERMISSION_GRANTED;
  }
}
