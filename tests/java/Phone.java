import static java.util.concurrent.TimeUnit.MILLISECONDS;

import android.app.Activity;
import android.app.AlertDialog;
import android.app.Application;
import android.app.NotificationManager;
import android.content.ClipData;
import android.content.ComponentName;
import android.content.Intent;
import android.content.pm.ActivityInfo;
import android.content.pm.PackageInfo;
import android.content.pm.PackageManager;
import android.content.pm.Signature;
import android.content.res.Configuration;
import android.graphics.Insets;
import android.graphics.Rect;
import android.net.Uri;
import android.net.http.SslCertificate;
import android.net.http.SslError;
import android.os.Build;
import android.os.ParcelFileDescriptor;
import android.provider.MediaStore.Images;
import android.view.View;
import android.view.ViewGroup;
import android.view.WindowInsets;
import android.webkit.CookieManager;
import android.webkit.PermissionRequest;
import android.webkit.SslErrorHandler;
import android.webkit.WebChromeClient.FileChooserParams;
import android.webkit.WebResourceRequest;
import android.webkit.WebResourceResponse;
import android.webkit.WebView;
import android.webkit.WebViewClient;
import com.alipay.sdk.app.APayEntranceActivity;
import java.io.ByteArrayInputStream;
import java.io.ByteArrayOutputStream;
import java.io.File;
import java.io.IOException;
import java.io.OutputStream;
import java.lang.reflect.Constructor;
import java.lang.reflect.Method;
import java.lang.reflect.Proxy;
import java.nio.charset.StandardCharsets;
import java.security.Security;
import java.time.Duration;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.LinkedBlockingQueue;
import javax.crypto.spec.SecretKeySpec;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;
import org.junit.Test;
import org.robolectric.Robolectric;
import org.robolectric.RuntimeEnvironment;
import org.robolectric.android.controller.ActivityController;
import org.robolectric.annotation.Config;
import org.robolectric.fakes.RoboCursor;
import org.robolectric.fakes.RoboWebSettings;
import org.robolectric.shadow.api.Shadow;
import org.robolectric.shadows.ShadowActivity.IntentForResult;
import org.robolectric.shadows.ShadowActivity;
import org.robolectric.shadows.ShadowAlertDialog;
import org.robolectric.shadows.ShadowApplication;
import org.robolectric.shadows.ShadowContentResolver;
import org.robolectric.shadows.ShadowLooper;
import org.robolectric.shadows.ShadowNotificationManager;
import org.robolectric.shadows.ShadowPackageManager;
import org.robolectric.shadows.ShadowPendingIntent;
import org.robolectric.shadows.ShadowSslErrorHandler;
import org.robolectric.shadows.ShadowSystemClock;
import org.robolectric.shadows.ShadowToast;
import org.robolectric.shadows.ShadowWebView;
import org.robolectric.util.ReflectionHelpers;
import registrar.host.Bridge;
import registrar.host.CommonCalls;
import registrar.host.Json;
import registrar.phone.Arrival;
import registrar.phone.MainActivity;

/**
 * One start of the app. Lines with an "!" at the beginning are calls of `Phone` in `tests/phone.ts`, which play
 * the user, the system and other apps. All other lines are messages between the app's page and its host.
 */
@Config(minSdk = 26, shadows = {Finger.class, HeicFiles.class, ServiceResults.class})
public final class Phone {
  private static final String MARK = "!";
  private static final String ASKED = "android.content.pm.extra.REQUEST_PERMISSIONS_NAMES";
  private static final String ANSWERED = "android.content.pm.extra.REQUEST_PERMISSIONS_RESULTS";

  private static final String ALIPAY = "com.eg.android.AlipayGphone";

  private final Bridge actions = new Bridge(message -> PhoneHost.say(MARK + message));
  private final BlockingQueue<Runnable> tasks = new LinkedBlockingQueue<>();
  private final Application app = RuntimeEnvironment.getApplication();
  private final ShadowContentResolver files = Shadow.extract(app.getContentResolver());
  private ActivityController<MainActivity> life;
  /** The other app, or the question of the system, that covers the app. */
  private IntentForResult visit;
  /** The bytes that the app has written to files of other apps. */
  private final ByteArrayOutputStream written = new ByteArrayOutputStream();
  /** Fills the memory of the JVM. */
  private final List<byte[]> filling = new ArrayList<>();

  /** The thread of this method is the app's UI thread. */
  @Test
  public void run() throws Exception {
    System.setProperty("java.vm.name", "Dalvik"); // then OkHttp uses its code for Android
    Security.addProvider(new Keystore());
    Finger.error = 0;
    Keystore.FAILURES.set(0);
    ServiceResults.NUMBERS.clear();
    System.clearProperty("http.proxyHost");
    Object loaded = ReflectionHelpers.getField(app, "mLoadedApk");
    ReflectionHelpers.setField(loaded, "mDataDirFile", new File(PhoneHost.start[2]));
    RoboWebSettings.setDefaultUserAgentOverride(null);
    answerScreen();
    answerArrivals();
    answerVisits();
    answerWeb();
    tell("failKeystore", next -> Keystore.FAILURES.set(next.getInt("calls")));
    tell("replaceKeys", key -> {
      Keystore.KEYS.clear();
      if (key.has("bits"))
        Keystore.KEYS.put("vault", new SecretKeySpec(new byte[key.getInt("bits") / 8], "AES"));
    });
    on("fillMemory", (rest, task) -> fillMemory(rest.getLong("megabytes") << 20));
    tell("useProxy", proxy -> {
      System.setProperty("http.proxyHost", "127.0.0.1");
      System.setProperty("http.proxyPort", proxy.getString("port"));
      System.setProperty("http.nonProxyHosts", ""); // without this line, Java uses no proxy for localhost
    });
    life = Robolectric.buildActivity(MainActivity.class).setup();
    PhoneHost.say("started");

    Thread page = new Thread(this::read, "page");
    page.start();
    while (page.isAlive()) {
      Runnable task = tasks.poll(1, MILLISECONDS);
      if (task != null) task.run();
      ShadowLooper.idleMainLooper(1, MILLISECONDS);
      if (web(0) == null) continue;
      for (Object text = call("next"); text != null; text = call("next")) PhoneHost.say((String) text);
    }
    life.close();
  }

  /** A web view also calls the app on a thread of its own. */
  private void read() {
    try {
      for (String line = PhoneHost.read(); line != null; line = PhoneHost.read()) {
        if (line.startsWith(MARK)) actions.receive(line.substring(1));
        else call("post", line);
      }
    } catch (Exception e) {
      throw new IllegalStateException(e);
    }
  }

  /** Calls a method of the object that the web view gives to the page. */
  private Object call(String name, String... message) throws Exception {
    Object host = web(0).getJavascriptInterface("nativeHost");
    List<String> values = new ArrayList<>(List.of(message));
    values.add(0, Uri.parse(web(0).getLastLoadedUrl()).getQueryParameter("key"));
    Class<?>[] types = values.stream().map(Object::getClass).toArray(Class<?>[] ::new);
    Method method = host.getClass().getMethod(name, types);
    method.setAccessible(true);
    return method.invoke(host, values.toArray());
  }

  /** Returns a web view of the screen, or null if there is none. The first one is the app's own page. */
  private ShadowWebView web(int number) {
    ViewGroup screen = screen();
    WebView view = screen == null ? null : (WebView) screen.getChildAt(number);
    return view == null ? null : Shadow.extract(view);
  }

  private ViewGroup screen() {
    return (ViewGroup) life.get().<ViewGroup>findViewById(android.R.id.content).getChildAt(0);
  }

  private static ShadowActivity shadow(Activity activity) {
    return Shadow.extract(activity);
  }

  private static ShadowApplication shadow(Application app) {
    return Shadow.extract(app);
  }

  private void on(String name, Bridge.Call call) {
    actions.on(tasks::add, name, call);
  }

  private interface Action {
    void run(JSONObject input) throws Exception;
  }

  /** Adds an action without a result. */
  private void tell(String name, Action action) {
    on(name, (input, task) -> {
      action.run(input);
      return null;
    });
  }

  private void answerScreen() {
    on("address", (none, task) -> web(0).getLastLoadedUrl());
    actions.on(CommonCalls.WIDE, "load", (request, task) -> load(request));
    tell("visited",
        page -> web(0).getWebViewClient().doUpdateVisitedHistory(null, page.getString("url"), false));
    tell("restart", none -> life.recreate());
    tell("endRenderer", moment -> {
      // Android hides the window when the app goes to the background.
      if (moment.optBoolean("isInBackground"))
        life.get().getWindow().getDecorView().setVisibility(View.INVISIBLE);
      web(0).getWebViewClient().onRenderProcessGone((WebView) screen().getChildAt(0), null);
    });
    tell("pressBack", none -> life.get().onBackPressed());
    on("isOpen", (none, task) -> !life.get().isFinishing());
    tell("change", setting -> {
      Configuration changed = new Configuration(life.get().getResources().getConfiguration());
      ReflectionHelpers.setField(changed, setting.getString("name"), setting.getInt("value"));
      life.configurationChange(changed);
    });
    on("fit", (sizes, task) -> {
      screen().dispatchApplyWindowInsets(
          insets(sizes.getInt("top"), sizes.getInt("bottom"), sizes.getInt("keyboard")));
      return web(0).getLastEvaluatedJavascript();
    });
    on("useOldWebView", (none, task) -> {
      RoboWebSettings.setDefaultUserAgentOverride("Mozilla/5.0 Chrome/73.0.3683.90 Mobile");
      life.recreate();
      AlertDialog message = ShadowAlertDialog.getLatestAlertDialog();
      message.dismiss();
      return ((ShadowAlertDialog) Shadow.extract(message)).getMessage().toString();
    });
  }

  private Object load(JSONObject request) throws IOException {
    WebResourceResponse found = web(0).getWebViewClient().shouldInterceptRequest(null, requestOf(request));
    if (found == null) return null;
    return Json.of("headers", found.getResponseHeaders(), "contentType", found.getMimeType(), "body",
        found.getData().readAllBytes());
  }

  /** Returns a request of a web view. `given` contains the results of its methods. By default, they are false. */
  private static WebResourceRequest requestOf(JSONObject given) {
    return (WebResourceRequest) Proxy.newProxyInstance(Phone.class.getClassLoader(),
        new Class<?>[] {WebResourceRequest.class}, (self, method, none) -> {
          String name = method.getName();
          return name.equals("getUrl") ? Uri.parse(given.getString("url")) : given.optBoolean(name);
        });
  }

  /** A window that makes room for the keyboard gets it as a part of the system's bars. */
  private WindowInsets insets(int top, int bottom, int keyboard) throws ReflectiveOperationException {
    float density = app.getResources().getDisplayMetrics().density;
    Rect bars = new Rect(0, Math.round(top * density), 0, Math.round(bottom * density));
    Rect all = new Rect(0, bars.top, 0, Math.round(Math.max(bottom, keyboard) * density));
    if (Build.VERSION.SDK_INT < 29) {
      Object[] values = {all, null, bars, false, false, null};
      for (Constructor<?> constructor : WindowInsets.class.getDeclaredConstructors())
        if (constructor.getParameterCount() >= 5)
          return (WindowInsets) constructor.newInstance(Arrays.copyOf(values, constructor.getParameterCount()));
    }
    return new WindowInsets.Builder()
        .setSystemWindowInsets(Insets.of(all))
        .setStableInsets(Insets.of(bars))
        .build();
  }

  private void answerArrivals() {
    tell("openLink", link -> {
      Intent intent = new Intent(Intent.ACTION_VIEW, Uri.parse(link.getString("url")))
                          .addCategory(Intent.CATEGORY_BROWSABLE);
      ActivityInfo found =
          app.getPackageManager().resolveActivity(intent, PackageManager.MATCH_DEFAULT_ONLY).activityInfo;
      intent.setComponent(new ComponentName(found.packageName, found.name));
      if (link.optBoolean("isOld")) intent.addFlags(Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY);
      arrive(intent, link.getString("app"));
    });
    tell("tapNotification", notification -> {
      ShadowNotificationManager shown = Shadow.extract(app.getSystemService(NotificationManager.class));
      ShadowPendingIntent tap =
          Shadow.extract(shown.getNotification(notification.getInt("id")).contentIntent);
      arrive(tap.getSavedIntent(), "open");
    });
  }

  /** `state` is "open", "closed", or "ended" if the system has ended the app to free memory. */
  private void arrive(Intent intent, String state) {
    boolean isClosed = state.equals("closed");
    if (isClosed) life.close();
    else life.pause();
    ActivityController<Arrival> arrival = Robolectric.buildActivity(Arrival.class, intent);
    shadow(arrival.get()).setIsTaskRoot(isClosed);
    arrival.create();
    Intent next = shadow(arrival.get()).getNextStartedActivity();
    arrival.destroy();
    if (next != null) life = Robolectric.buildActivity(MainActivity.class, next).setup();
    else if (state.equals("ended")) life.recreate();
    else life.resume();
  }

  private void answerVisits() {
    on("visit", (none, task) -> {
      visit = shadow(life.get()).getNextStartedActivityForResult();
      if (visit == null) return null;
      Intent intent = visit.intent;
      return Json.of("action", intent.getAction(), "url", intent.getDataString(), "permissions",
          intent.getStringArrayExtra(ASKED));
    });
    tell("decide", answer -> {
      JSONArray granted = answer.getJSONArray("granted");
      for (int i = 0; i < granted.length(); i++) shadow(app).grantPermissions(granted.getString(i));
      ShadowPackageManager packages = Shadow.extract(app.getPackageManager());
      String[] names = visit.intent.getStringArrayExtra(ASKED);
      int[] answers = new int[names.length];
      for (int i = 0; i < names.length; i++) {
        answers[i] = app.checkSelfPermission(names[i]);
        packages.setShouldShowRequestPermissionRationale(names[i], answer.optBoolean("mayAskAgain"));
      }
      comeBack(new Intent().putExtra(ASKED, names).putExtra(ANSWERED, answers));
    });
    tell("comeBack", result -> {
      if (result.has("photo")) takePhoto(result.getString("photo"));
      comeBack(result.has("files") ? offer(result) : null);
    });
    tell("openFromService",
        request -> life.get().startActivityForResult(new Intent("service"), request.getInt("number")));
    tell("installAlipay", none -> {
      ActivityInfo window = new ActivityInfo();
      window.packageName = ALIPAY;
      window.name = "com.alipay.android.app.flybird.ui.window.FlyBirdWindowActivity";
      window.exported = true;
      PackageInfo alipay = new PackageInfo();
      alipay.packageName = ALIPAY;
      alipay.versionCode = 1000;
      alipay.signatures = new Signature[] {new Signature("00")};
      alipay.activities = new ActivityInfo[] {window};
      ((ShadowPackageManager) Shadow.extract(app.getPackageManager())).installPackage(alipay);
      // Alipay's SDK refuses a payment right after the previous one, and this clock starts at 0.
      ShadowSystemClock.advanceBy(Duration.ofSeconds(10));
    });
    on("payInAlipay", (payment, task) -> {
      Intent start = shadow(life.get()).getNextStartedActivity();
      if (start == null) return null;
      ActivityController<APayEntranceActivity> entrance =
          Robolectric.buildActivity(APayEntranceActivity.class, start).create();
      Intent order = shadow(entrance.get()).getNextStartedActivityForResult().intent;
      Intent end = new Intent().putExtra("result", payment.getString("result"));
      shadow(entrance.get()).receiveResult(order, Activity.RESULT_OK, end);
      entrance.destroy();
      return order.getStringExtra("order_info");
    });
    on("serviceResults", (none, task) -> new JSONArray(ServiceResults.NUMBERS));
    on("toast", (none, task) -> ShadowToast.getTextOfLatestToast());
    on("countPictures", (none, task) -> files.getInsertStatements().size() - files.getDeletedUris().size());
    tell("fillStorage", none -> {
      OutputStream full = new OutputStream() {
        @Override
        public void write(int one) throws IOException {
          throw new IOException("No space left on device");
        }
      };
      for (int id = 0; id < 9; id++)
        files.registerOutputStream(
            Uri.withAppendedPath(Images.Media.EXTERNAL_CONTENT_URI, String.valueOf(id)), full);
    });
    on("written", (none, task) -> written.toString("UTF-8"));
    on("chooseFiles", (field, task) -> {
      CompletableFuture<Object> chosen = new CompletableFuture<>();
      web(0).getWebChromeClient().onShowFileChooser(null, found -> {
        List<String> addresses = new ArrayList<>();
        for (Uri file : found == null ? new Uri[0] : found) addresses.add(file.toString());
        chosen.complete(addresses);
      }, new FileField(field));
      return chosen;
    });
    tell("removeApps", none -> shadow(app).checkActivities(true));
    tell("setFinger", end -> {
      Finger.error = end.getInt("error");
      Finger.message = (CharSequence) end.opt("message");
    });
  }

  /** `data` is the result of the other app. Null if the user has cancelled. */
  private void comeBack(Intent data) {
    int result = data == null ? Activity.RESULT_CANCELED : Activity.RESULT_OK;
    shadow(life.get()).receiveResult(visit.intent, result, data);
  }

  /** The camera app may write only the file in the clip data. */
  private void takePhoto(String content) throws IOException {
    Uri place = visit.intent.getClipData().getItemAt(0).getUri();
    ParcelFileDescriptor file = ShadowContentResolver.getProvider(place).openFile(place, "w");
    try (OutputStream out = new ParcelFileDescriptor.AutoCloseOutputStream(file)) {
      out.write(content.getBytes(StandardCharsets.UTF_8));
    }
  }

  /** The files of another app. Each file is called "cat.png". By default, it contains its own address. */
  private Intent offer(JSONObject result) throws JSONException {
    JSONArray addresses = result.getJSONArray("files");
    ClipData clip = null;
    for (int i = 0; i < addresses.length(); i++) {
      byte[] address = addresses.getString(i).getBytes(StandardCharsets.UTF_8);
      byte[] content = result.has("content") ? Json.bytes(result, "content") : address;
      Uri file = Uri.parse(addresses.getString(i));
      files.registerInputStreamSupplier(file, () -> new ByteArrayInputStream(content));
      files.registerOutputStream(file, written);
      RoboCursor row = new RoboCursor();
      row.setColumnNames(List.of("_id", "_display_name"));
      row.setResults(new Object[][] {{17, "cat.png"}});
      files.setCursor(file, row);
      if (clip == null) clip = ClipData.newRawUri(null, file);
      else clip.addItem(new ClipData.Item(file));
    }
    Intent data = new Intent();
    if (addresses.length() == 1) return data.setData(clip.getItemAt(0).getUri());
    data.setClipData(clip);
    return data;
  }

  private void answerWeb() {
    on("cookies", (site, task) -> CookieManager.getInstance().getCookie(site.getString("url")));
    tell("setCookie",
        cookie -> CookieManager.getInstance().setCookie(cookie.getString("url"), cookie.getString("cookie")));
    on("web", (page, task) -> {
      ShadowWebView view = web(page.getInt("web"));
      if (view == null) return null;
      return Json.of("url", view.getLastLoadedUrl(), "headers", view.getLastAdditionalHttpHeaders());
    });
    on("follow", (link, task) -> client(link).shouldOverrideUrlLoading(null, requestOf(link)));
    tell("download", file ->
        web(file.getInt("web")).getDownloadListener().onDownloadStart(file.getString("url"), "", "", "", 1));
    on("askForDevices", (page, task) -> {
      DeviceRequest request = new DeviceRequest(page.getString("url"));
      web(page.getInt("web")).getWebChromeClient().onPermissionRequest(request);
      return request.granted;
    });
    on("showBadCertificate", (page, task) -> {
      SslErrorHandler handler = Shadow.newInstanceOf(SslErrorHandler.class);
      client(page).onReceivedSslError(
          null, handler, new SslError(SslError.SSL_UNTRUSTED, (SslCertificate) null, page.getString("url")));
      return ((ShadowSslErrorHandler) Shadow.extract(handler)).wasCancelCalled();
    });
  }

  private WebViewClient client(JSONObject page) throws JSONException {
    return web(page.getInt("web")).getWebViewClient();
  }

  private Object fillMemory(long rest) {
    Runtime jvm = Runtime.getRuntime();
    System.gc();
    while (jvm.maxMemory() - jvm.totalMemory() + jvm.freeMemory() > rest) filling.add(new byte[1 << 20]);
    return null;
  }

  /** A page asks for the camera, and for something that no page gets. */
  private static final class DeviceRequest extends PermissionRequest {
    final CompletableFuture<Object> granted = new CompletableFuture<>();
    private final Uri origin;

    DeviceRequest(String origin) {
      this.origin = Uri.parse(origin);
    }

    @Override
    public Uri getOrigin() {
      return origin;
    }

    @Override
    public String[] getResources() {
      return new String[] {RESOURCE_VIDEO_CAPTURE, RESOURCE_PROTECTED_MEDIA_ID};
    }

    @Override
    public void grant(String[] resources) {
      granted.complete(new JSONArray(Arrays.asList(resources)));
    }

    @Override
    public void deny() {
      granted.complete(new JSONArray());
    }
  }

  /** An `<input type="file">` of a page. */
  private static final class FileField extends FileChooserParams {
    private final JSONObject field;

    FileField(JSONObject field) {
      this.field = field;
    }

    @Override
    public int getMode() {
      return field.optBoolean("several") ? MODE_OPEN_MULTIPLE : MODE_OPEN;
    }

    @Override
    public String[] getAcceptTypes() {
      return field.optString("accept").split(",");
    }

    @Override
    public boolean isCaptureEnabled() {
      return field.optBoolean("capture");
    }

    @Override
    public CharSequence getTitle() {
      return null;
    }

    @Override
    public String getFilenameHint() {
      return null;
    }

    @Override
    public Intent createIntent() {
      return null;
    }
  }
}
