import static java.util.concurrent.TimeUnit.MILLISECONDS;

import android.app.Activity;
import android.app.Application;
import android.content.Intent;
import android.net.Uri;
import android.view.ViewGroup;
import android.webkit.CookieManager;
import android.webkit.WebResourceRequest;
import android.webkit.WebResourceResponse;
import android.webkit.WebView;
import java.io.ByteArrayInputStream;
import java.io.File;
import java.lang.reflect.Method;
import java.lang.reflect.Proxy;
import java.security.Security;
import java.util.ArrayList;
import java.util.List;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.LinkedBlockingQueue;
import org.json.JSONObject;
import org.junit.Test;
import org.robolectric.Robolectric;
import org.robolectric.RuntimeEnvironment;
import org.robolectric.android.controller.ActivityController;
import org.robolectric.annotation.Config;
import org.robolectric.shadow.api.Shadow;
import org.robolectric.shadows.ShadowActivity;
import org.robolectric.shadows.ShadowActivity.IntentForResult;
import org.robolectric.shadows.ShadowContentResolver;
import org.robolectric.shadows.ShadowLooper;
import org.robolectric.shadows.ShadowWebView;
import org.robolectric.util.ReflectionHelpers;
import registrar.host.Bridge;
import registrar.host.CommonCalls;
import registrar.host.Json;
import registrar.phone.MainActivity;

/**
 * One start of the app. Lines with an "!" at the beginning are calls of `Phone` in `tests/phone.ts`, which play the
 * user, the system and other apps. All other lines are messages between the app's page and its host.
 */
@Config(minSdk = 26, shadows = Finger.class)
public final class Phone {
  private static final String MARK = "!";

  private final Bridge actions = new Bridge(message -> PhoneHost.say(MARK + message));
  private final BlockingQueue<Runnable> tasks = new LinkedBlockingQueue<>();
  private ActivityController<MainActivity> life;
  /** The other app, or the question of the system, that covers the app. */
  private IntentForResult visit;
  /** Fills the memory of the JVM. */
  private final List<byte[]> ballast = new ArrayList<>();

  /** The thread of this method is the app's UI thread. */
  @Test
  public void run() throws Exception {
    Security.addProvider(new Keystore());
    Application app = RuntimeEnvironment.getApplication();
    Object loaded = ReflectionHelpers.getField(app, "mLoadedApk");
    ReflectionHelpers.setField(loaded, "mDataDirFile", new File(PhoneHost.start[2]));
    answer();
    life = Robolectric.buildActivity(MainActivity.class).setup();
    PhoneHost.say("started");

    Thread page = new Thread(this::read, "page");
    page.start();
    while (page.isAlive()) {
      Runnable task = tasks.poll(1, MILLISECONDS);
      if (task != null) task.run();
      ShadowLooper.idleMainLooper(1, MILLISECONDS);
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
    Object host = page().getJavascriptInterface("nativeHost");
    List<String> values = new ArrayList<>(List.of(message));
    values.add(0, Uri.parse(page().getLastLoadedUrl()).getQueryParameter("key"));
    Class<?>[] types = values.stream().map(Object::getClass).toArray(Class<?>[] ::new);
    Method method = host.getClass().getMethod(name, types);
    method.setAccessible(true);
    return method.invoke(host, values.toArray());
  }

  private ShadowWebView page() {
    return web(0);
  }

  /** The web views of the screen. The first one is the app's own page. */
  private ShadowWebView web(int number) {
    ViewGroup content = life.get().findViewById(android.R.id.content);
    return Shadow.extract((WebView) ((ViewGroup) content.getChildAt(0)).getChildAt(number));
  }

  private void on(String name, Bridge.Call call) {
    actions.on(tasks::add, name, call);
  }

  private void answer() {
    on("address", (input, task) -> page().getLastLoadedUrl());
    actions.on(CommonCalls.WIDE, "load", (request, task) -> load(request));
    on("visit", (input, task) -> {
      visit = activity().getNextStartedActivityForResult();
      return visit == null ? null : Json.of("action", visit.intent.getAction());
    });
    on("comeBack", (result, task) -> {
      Uri file = Uri.parse(result.getString("file"));
      ShadowContentResolver files = Shadow.extract(life.get().getContentResolver());
      files.registerInputStreamSupplier(file, () -> new ByteArrayInputStream(new byte[] {1, 2, 3}));
      Intent data = new Intent().setData(file);
      activity().receiveResult(visit.intent, Activity.RESULT_OK, data);
      return null;
    });
    on("cookies", (site, task) -> CookieManager.getInstance().getCookie(site.getString("url")));
    on("setCookie", (cookie, task) -> {
      CookieManager.getInstance().setCookie(cookie.getString("url"), cookie.getString("cookie"));
      return null;
    });
    on("fillMemory", (rest, task) -> {
      Runtime jvm = Runtime.getRuntime();
      System.gc();
      while (jvm.maxMemory() - jvm.totalMemory() + jvm.freeMemory() > rest.getLong("megabytes") << 20)
        ballast.add(new byte[1 << 20]);
      return null;
    });
  }

  private ShadowActivity activity() {
    return Shadow.extract(life.get());
  }

  private Object load(JSONObject request) throws Exception {
    WebResourceRequest asked = (WebResourceRequest) Proxy.newProxyInstance(getClass().getClassLoader(),
        new Class<?>[] {WebResourceRequest.class}, (self, method, none) -> {
          String name = method.getName();
          return name.equals("getUrl") ? Uri.parse(request.getString("url")) : request.optBoolean(name);
        });
    WebResourceResponse found = page().getWebViewClient().shouldInterceptRequest(null, asked);
    if (found == null) return null;
    return Json.of("headers", found.getResponseHeaders(), "contentType", found.getMimeType(), "body",
        found.getData().readAllBytes());
  }
}
