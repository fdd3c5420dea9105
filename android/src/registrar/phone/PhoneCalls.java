package registrar.phone;

import android.app.Activity;
import android.content.pm.PackageInfo;
import android.content.pm.PackageManager;
import java.io.BufferedReader;
import java.io.File;
import java.io.IOException;
import java.io.InputStreamReader;
import java.nio.charset.StandardCharsets;
import java.util.concurrent.Executor;
import java.util.stream.Collectors;
import org.json.JSONException;
import org.json.JSONObject;
import registrar.host.Bridge;
import registrar.host.CommonCalls;
import registrar.host.Databases;
import registrar.host.Json;
import registrar.host.Keys;
import registrar.host.Vault;

/** Answers all calls of `src/platform/host.ts` on a phone. */
final class PhoneCalls {
  private PhoneCalls() {
  }

  static void answer(
      Bridge bridge, Activity activity, Visits visits, Pickers pickers, WebPages webs, Runnable restart) {
    File files = activity.getFilesDir();
    Biometry biometry = new Biometry(activity);
    CommonCalls.answer(bridge, settings(activity), new File(files, "documents"),
        new Databases(activity.getDatabasePath("any").getParentFile()), new Vault(new File(files, "secrets")),
        new Keys(biometry));

    Executor wide = CommonCalls.WIDE;
    bridge.on(wide, "app", (input, task) -> app(activity));
    bridge.on(wide, "device", (input, task) -> Device.describe(activity));
    bridge.on(wide, "androidId", (input, task) -> Device.androidId(activity));
    bridge.on(wide, "connections", (input, task) -> Device.connections(activity));
    bridge.on(wide, "biometrics", (input, task) -> biometry.describe());

    // These calls use the screen. They run on the UI thread, in the order in which the page makes them.
    Executor ui = activity::runOnUiThread;
    bridge.on(ui, "exit", (input, task) -> {
      activity.finish();
      return null;
    });
    bridge.on(ui, "authenticate", (prompt, task) -> biometry.show(prompt, null));

    Apps apps = new Apps(activity);
    bridge.on(ui, "openUrl", (link, task) -> apps.open(link.getString("url"), link.getString("mode")));
    bridge.on(ui, "share", (what, task) -> apps.share(what.getString("text")));
    bridge.on(ui, "openSettings", (screen, task) -> apps.openSettings(screen.getString("action")));
    Permissions permissions = new Permissions(activity, visits);
    bridge.on(ui, "permission", (query, task) -> permissions.answer(query));
    Notices notices = new Notices(activity);
    bridge.on(ui, "notify", (notice, task) -> notices.show(notice));
    bridge.on(ui, "clearNotifications", (input, task) -> notices.clear());
    bridge.on(ui, "badge", (mark, task) -> notices.mark(mark.getInt("count")));

    bridge.on(ui, "pickImage", (choice, task) -> pickers.pickImage(choice));
    bridge.on(ui, "pickFile", (choice, task) -> pickers.pickFile(choice));
    bridge.on(ui, "saveFile", (file, task) -> pickers.saveFile(file));
    bridge.on(ui, "saveToGallery", (picture, task) -> pickers.saveToGallery(picture));

    bridge.on(ui, "openWeb", (view, task) -> webs.open(view));
    bridge.on(ui, "loadWeb", (job, task) -> webs.get(job).load(job.getJSONObject("page")));
    bridge.on(ui, "placeWeb", (job, task) -> webs.place(webs.get(job), job.optJSONObject("place")));
    bridge.on(ui, "runInWeb", (job, task) -> webs.get(job).run(job.getString("script")));
    bridge.on(ui, "allowInWeb", (answer, task) -> webs.get(answer).allow(answer));
    bridge.on(ui, "closeWeb", (end, task) -> webs.close(end.getInt("web")));

    Plugins plugins = new Plugins(activity, apps, restart);
    bridge.on(ui, "plugin", (call, task) -> plugins.call(call));
  }

  /** The settings from `brands/`, which the build script has put into the package. */
  static JSONObject settings(Activity activity) {
    try (BufferedReader file = new BufferedReader(
             new InputStreamReader(activity.getAssets().open("settings.json"), StandardCharsets.UTF_8))) {
      return new JSONObject(file.lines().collect(Collectors.joining()));
    } catch (IOException | JSONException e) {
      throw new IllegalStateException("the package is damaged", e);
    }
  }

  private static Object app(Activity activity) throws PackageManager.NameNotFoundException {
    PackageInfo own = activity.getPackageManager().getPackageInfo(activity.getPackageName(), 0);
    return Json.of("buildNumber", String.valueOf(own.versionCode), "versionName", own.versionName);
  }
}
