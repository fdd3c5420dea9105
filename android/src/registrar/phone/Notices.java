package registrar.phone;

import android.app.Activity;
import android.app.Notification;
import android.app.NotificationChannel;
import android.app.NotificationManager;
import android.app.PendingIntent;
import android.content.ComponentName;
import android.content.Intent;
import android.content.pm.ResolveInfo;
import org.json.JSONException;
import org.json.JSONObject;

/** System notifications, and the number on the app's icon. */
final class Notices {
  /**
   * The same id as in older versions of the app. If the user has turned off these notifications, they stay
   * off.
   */
  private static final String CHANNEL = "system_notify";

  private final Activity activity;
  private final NotificationManager manager;

  Notices(Activity activity) {
    this.activity = activity;
    manager = activity.getSystemService(NotificationManager.class);
  }

  Object show(JSONObject notice) throws JSONException {
    int id = notice.getInt("id");
    manager.createNotificationChannel(
        new NotificationChannel(CHANNEL, notice.getString("kind"), NotificationManager.IMPORTANCE_HIGH));
    Intent open = new Intent()
                      .setComponent(new ComponentName(activity, Arrival.NOTIFICATION))
                      .putExtra("payload", notice.getString("payload"));
    int flags = PendingIntent.FLAG_UPDATE_CURRENT | PendingIntent.FLAG_IMMUTABLE;
    manager.notify(id,
        new Notification.Builder(activity, CHANNEL)
            .setSmallIcon(
                activity.getResources().getIdentifier("registrar.phone:drawable/notice", null, null))
            .setContentTitle(notice.getString("title"))
            .setContentText(notice.getString("text"))
            .setStyle(new Notification.BigTextStyle().bigText(notice.getString("text")))
            .setContentIntent(PendingIntent.getActivity(activity, id, open, flags))
            .setAutoCancel(true)
            .build());
    return null;
  }

  Object clear() {
    manager.cancelAll();
    return null;
  }

  /**
   * Shows a number on the app's icon. Only some launchers support this. The others count the notifications
   * themselves.
   */
  Object mark(int count) {
    Intent mark = new Intent("android.intent.action.BADGE_COUNT_UPDATE")
                      .putExtra("badge_count", count)
                      .putExtra("badge_count_package_name", activity.getPackageName())
                      .putExtra("badge_count_class_name", MainActivity.class.getName());
    for (ResolveInfo launcher : activity.getPackageManager().queryBroadcastReceivers(mark, 0))
      activity.sendBroadcast(new Intent(mark).setComponent(
          new ComponentName(launcher.activityInfo.packageName, launcher.activityInfo.name)));
    return null;
  }
}
