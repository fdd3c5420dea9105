package registrar.phone;

import android.Manifest;
import android.app.Activity;
import android.content.ClipData;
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
import android.widget.Toast;
import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.io.UncheckedIOException;
import java.util.Arrays;
import java.util.LinkedHashSet;
import java.util.Locale;
import java.util.Set;
import java.util.concurrent.CompletableFuture;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;
import registrar.host.CommonCalls;
import registrar.host.Json;

/** Lets the user choose files, take photos and save files. */
final class Pickers {
  private static final String FILM = "android.media.action.VIDEO_CAPTURE";

  private final Activity activity;
  private final Visits visits;

  Pickers(Activity activity, Visits visits) {
    this.activity = activity;
    this.visits = visits;
  }

  Object pickImage(JSONObject choice) throws JSONException {
    CompletableFuture<Uri> picture = choice.getString("from").equals("camera")
        ? capture(MediaStore.ACTION_IMAGE_CAPTURE, CameraFile.fresh(activity, ".jpg"))
        : visits.go(filesOf("image/*")).thenApply(this::chosenFile);
    return picture.thenApplyAsync(this::read, CommonCalls.WIDE);
  }

  Object pickFile(JSONObject choice) throws JSONException {
    JSONArray extensions = choice.getJSONArray("extensions");
    String[] kinds = new String[extensions.length()];
    for (int i = 0; i < kinds.length; i++) kinds[i] = "." + extensions.getString(i);
    return visits.go(filesOf(kinds)).thenApply(this::chosenFile).thenApplyAsync(this::read, CommonCalls.WIDE);
  }

  /** Creates the intent for choosing a file. `kinds` are MIME types or file extensions such as ".pdf". */
  private static Intent filesOf(String... kinds) {
    String[] types = Arrays.stream(kinds)
                         .filter(kind -> !kind.isEmpty())
                         .map(kind -> kind.startsWith(".") ? typeOf(kind) : kind)
                         .distinct()
                         .toArray(String[] ::new);
    Intent intent = new Intent(Intent.ACTION_GET_CONTENT)
                        .addCategory(Intent.CATEGORY_OPENABLE)
                        .setType(types.length == 1 ? types[0] : "*/*");
    return types.length > 1 ? intent.putExtra(Intent.EXTRA_MIME_TYPES, types) : intent;
  }

  /**
   * Opens the camera app. Because this app also uses the camera itself, Android requires the camera
   * permission even for this.
   */
  private CompletableFuture<Uri> capture(String action, Uri place) {
    return visits.ask(Manifest.permission.CAMERA)
        .thenCompose(none -> visits.go(new Intent(action).putExtra(MediaStore.EXTRA_OUTPUT, place)))
        // Some camera apps return no result, so the file itself shows whether a photo was taken.
        .thenApply(found -> CameraFile.isTaken(activity, place) ? place : null);
  }

  /** Lets the user choose files for an `<input type="file">` of a web page. */
  void choose(FileChooserParams choice, ValueCallback<Uri[]> take) {
    String[] kinds = choice.getAcceptTypes();
    boolean several = choice.getMode() == FileChooserParams.MODE_OPEN_MULTIPLE;
    CompletableFuture<Uri[]> files;
    if (!choice.isCaptureEnabled())
      files =
          visits.go(filesOf(kinds).putExtra(Intent.EXTRA_ALLOW_MULTIPLE, several)).thenApply(this::chosen);
    else {
      boolean film = kinds.length > 0 && kinds[0].startsWith("video/");
      CompletableFuture<Uri> taken = capture(
          film ? FILM : MediaStore.ACTION_IMAGE_CAPTURE, CameraFile.fresh(activity, film ? ".mp4" : ".jpg"));
      files = taken.thenApply(file -> file == null ? null : new Uri[] {file});
    }
    files.whenComplete((found, error) -> {
      // To the page, a failure looks as if the user had cancelled.
      if (error != null) Toast.makeText(activity, "未能添加文件", Toast.LENGTH_LONG).show();
      take.onReceiveValue(found);
    });
  }

  /**
   * Returns the chosen files, or null if the user has cancelled. Throws if the app refuses all files: some
   * galleries return a file path.
   */
  private Uri[] chosen(Intent found) {
    if (found == null) return null;
    Set<Uri> files = new LinkedHashSet<>();
    // A single file is the intent's data, and several files are its clip data. Some apps return both.
    files.add(found.getData());
    ClipData clip = found.getClipData();
    for (int i = 0; clip != null && i < clip.getItemCount(); i++) files.add(clip.getItemAt(i).getUri());
    files.removeIf(file -> !isOffered(file));
    if (files.isEmpty()) throw new IllegalArgumentException("no file of another app");
    return files.toArray(new Uri[0]);
  }

  private Uri chosenFile(Intent found) {
    Uri[] files = chosen(found);
    return files == null ? null : files[0];
  }

  /**
   * Whether the address of a file, which another app has returned, belongs to the provider of another app. A
   * file path, or an address of this app's own provider, could give access to private files of this app.
   */
  private boolean isOffered(Uri file) {
    if (file == null || !"content".equals(file.getScheme()) || file.getAuthority() == null) return false;
    // In an authority such as "10@name", the system takes the part before "@" as the number of an Android
    // user.
    String authority = file.getAuthority();
    return !authority.substring(authority.lastIndexOf('@') + 1).equals(CameraFile.authority(activity));
  }

  private JSONObject read(Uri file) {
    if (file == null) return null;
    try (InputStream in = activity.getContentResolver().openInputStream(file)) {
      ByteArrayOutputStream bytes = new ByteArrayOutputStream();
      byte[] part = new byte[1 << 16];
      for (int count = in.read(part); count >= 0; count = in.read(part)) bytes.write(part, 0, count);
      return picked(nameOf(file), bytes.toByteArray());
    } catch (IOException e) {
      throw new UncheckedIOException(e);
    }
  }

  private static JSONObject picked(String name, byte[] bytes) {
    boolean isHeic = Build.VERSION.SDK_INT >= 28 && HeicPhoto.isHeic(bytes);
    byte[] jpeg = isHeic ? HeicPhoto.toJpeg(bytes) : null;
    if (jpeg == null) return Json.of("name", name, "bytes", bytes);
    return Json.of("name", name.replaceFirst("\\.\\w*$", "") + ".jpg", "bytes", jpeg);
  }

  private String nameOf(Uri file) {
    String[] columns = {OpenableColumns.DISPLAY_NAME};
    try (Cursor row = activity.getContentResolver().query(file, columns, null, null, null)) {
      // Some apps also return other columns.
      int column = row == null ? -1 : row.getColumnIndex(OpenableColumns.DISPLAY_NAME);
      if (column >= 0 && row.moveToFirst() && row.getString(column) != null) return row.getString(column);
    } catch (RuntimeException e) {
      // The other app can't say the name.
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
    return visits.go(intent)
        .thenApply(this::chosenFile)
        .thenApplyAsync(place -> place != null && write(place, bytes), CommonCalls.WIDE);
  }

  /** Adds a picture to the gallery. Android versions before 10 require a permission for this. */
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
    if (place == null) return false;
    try {
      return write(place, bytes);
    } catch (RuntimeException e) {
      // Otherwise, an empty picture would stay in the gallery.
      resolver.delete(place, null, null);
      throw e;
    }
  }

  private boolean write(Uri place, byte[] bytes) {
    try (OutputStream out = activity.getContentResolver().openOutputStream(place, "wt")) {
      out.write(bytes);
      return true;
    } catch (IOException e) {
      throw new UncheckedIOException(e);
    }
  }

  static String typeOf(String name) {
    String type = MimeTypeMap.getSingleton().getMimeTypeFromExtension(
        name.substring(name.lastIndexOf('.') + 1).toLowerCase(Locale.ROOT));
    return type == null ? "application/octet-stream" : type;
  }
}
