package registrar.phone;

import android.Manifest;
import android.app.Activity;
import android.content.ContentResolver;
import android.content.ContentValues;
import android.content.Intent;
import android.database.Cursor;
import android.net.Uri;
import android.os.Build;
import android.provider.MediaStore;
import android.provider.MediaStore.MediaColumns;
import android.provider.OpenableColumns;
import android.webkit.MimeTypeMap;
import android.webkit.ValueCallback;
import android.webkit.WebChromeClient.FileChooserParams;
import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.io.UncheckedIOException;
import java.util.ArrayList;
import java.util.List;
import java.util.Locale;
import java.util.concurrent.CompletableFuture;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;
import registrar.host.CommonCalls;
import registrar.host.Json;

/** Files and pictures that the user chooses, takes or keeps. */
final class Pickers {
  private final Activity activity;
  private final Visits visits;

  Pickers(Activity activity, Visits visits) {
    this.activity = activity;
    this.visits = visits;
  }

  Object pickImage(JSONObject choice) throws JSONException {
    CompletableFuture<Uri> picture = choice.getString("from").equals("camera")
        ? takePhoto()
        : chosen(new Intent(Intent.ACTION_GET_CONTENT).setType("image/*"));
    return picture.thenApplyAsync(this::read, CommonCalls.WIDE);
  }

  Object pickFile(JSONObject choice) throws JSONException {
    JSONArray extensions = choice.getJSONArray("extensions");
    List<String> types = new ArrayList<>();
    for (int i = 0; i < extensions.length(); i++) {
      String type = typeOf("." + extensions.optString(i));
      if (!types.contains(type)) types.add(type);
    }
    Intent intent = new Intent(Intent.ACTION_GET_CONTENT).setType("*/*");
    if (!types.isEmpty()) intent.putExtra(Intent.EXTRA_MIME_TYPES, types.toArray(new String[0]));
    return chosen(intent).thenApplyAsync(this::read, CommonCalls.WIDE);
  }

  private CompletableFuture<Uri> chosen(Intent intent) {
    intent.addCategory(Intent.CATEGORY_OPENABLE);
    return visits.go(intent).thenApply(found -> found == null ? null : found.getData());
  }

  private CompletableFuture<Uri> takePhoto() {
    Uri place = PhotoFile.fresh(activity);
    Intent intent = new Intent(MediaStore.ACTION_IMAGE_CAPTURE).putExtra(MediaStore.EXTRA_OUTPUT, place);
    // Some cameras hand nothing back beside the file.
    return visits.go(intent).thenApply(found -> PhotoFile.isTaken(activity) ? place : null);
  }

  /** For a page of the web. */
  void choose(FileChooserParams choice, ValueCallback<Uri[]> take) {
    CompletableFuture<Uri[]> files = choice.isCaptureEnabled()
        ? takePhoto().thenApply(photo -> photo == null ? null : new Uri[] {photo})
        : visits.go(choice.createIntent())
              .thenApply(found -> FileChooserParams.parseResult(Activity.RESULT_OK, found));
    files.whenComplete((found, error) -> take.onReceiveValue(found));
  }

  private JSONObject read(Uri file) {
    if (file == null) return null;
    try (InputStream in = activity.getContentResolver().openInputStream(file)) {
      ByteArrayOutputStream bytes = new ByteArrayOutputStream();
      byte[] part = new byte[1 << 16];
      for (int count = in.read(part); count >= 0; count = in.read(part)) bytes.write(part, 0, count);
      return Json.of("name", nameOf(file), "bytes", Json.bytes(bytes.toByteArray()));
    } catch (IOException e) {
      throw new UncheckedIOException(e);
    }
  }

  private String nameOf(Uri file) {
    String[] columns = {OpenableColumns.DISPLAY_NAME};
    try (Cursor row = activity.getContentResolver().query(file, columns, null, null, null)) {
      if (row != null && row.moveToFirst() && row.getString(0) != null) return row.getString(0);
    }
    return file.getLastPathSegment();
  }

  Object saveFile(JSONObject file) throws JSONException {
    String name = file.getString("name");
    byte[] bytes = Json.bytes(file, "bytes");
    Intent intent = new Intent(Intent.ACTION_CREATE_DOCUMENT)
                        .addCategory(Intent.CATEGORY_OPENABLE)
                        .setType(typeOf(name))
                        .putExtra(Intent.EXTRA_TITLE, name);
    return visits.go(intent).thenApplyAsync(
        place -> place != null && write(place.getData(), bytes), CommonCalls.WIDE);
  }

  /** Before Android 10 this needs leave. */
  Object saveToGallery(JSONObject picture) throws JSONException {
    String name = picture.getString("name");
    byte[] bytes = Json.bytes(picture, "bytes");
    CompletableFuture<?> leave = Build.VERSION.SDK_INT < 29
        ? visits.ask(Manifest.permission.WRITE_EXTERNAL_STORAGE)
        : CompletableFuture.completedFuture(null);
    return leave.thenApplyAsync(none -> addPicture(name, bytes), CommonCalls.WIDE);
  }

  private boolean addPicture(String name, byte[] bytes) {
    ContentValues picture = new ContentValues();
    picture.put(MediaColumns.DISPLAY_NAME, name);
    picture.put(MediaColumns.MIME_TYPE, typeOf(name));
    ContentResolver resolver = activity.getContentResolver();
    Uri place = resolver.insert(MediaStore.Images.Media.EXTERNAL_CONTENT_URI, picture);
    return place != null && write(place, bytes);
  }

  private boolean write(Uri place, byte[] bytes) {
    try (OutputStream out = activity.getContentResolver().openOutputStream(place, "wt")) {
      out.write(bytes);
      return true;
    } catch (IOException e) {
      throw new UncheckedIOException(e);
    }
  }

  private static String typeOf(String name) {
    String type = MimeTypeMap.getSingleton().getMimeTypeFromExtension(
        name.substring(name.lastIndexOf('.') + 1).toLowerCase(Locale.ROOT));
    return type == null ? "application/octet-stream" : type;
  }
}
