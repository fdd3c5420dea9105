package registrar.phone;

import android.content.ContentProvider;
import android.content.ContentValues;
import android.content.Context;
import android.database.Cursor;
import android.database.MatrixCursor;
import android.net.Uri;
import android.os.ParcelFileDescriptor;
import android.provider.OpenableColumns;
import java.io.File;
import java.io.FileNotFoundException;
import java.util.UUID;
import registrar.host.Documents;
import registrar.host.Fault;

/** Gives the camera app a file for each photo or video. */
public final class CameraFile extends ContentProvider {
  /**
   * Older files are deleted when the app starts. Newer ones may still be needed: the system may have ended
   * the app while the user took the photo, and web pages may read a file late.
   */
  private static final long KEPT_MS = 3_600_000;

  static String authority(Context context) {
    return context.getPackageName() + ".camera";
  }

  static Uri fresh(Context context, String ending) {
    return Uri.parse("content://" + authority(context) + "/" + UUID.randomUUID() + ending);
  }

  static boolean isTaken(Context context, Uri uri) {
    return place(context, uri).length() > 0;
  }

  private static File place(Context context, Uri uri) {
    try {
      return Documents.below(folder(context), uri.getLastPathSegment());
    } catch (Fault fault) {
      throw new SecurityException(fault);
    }
  }

  /** In the cache folder, so the system may delete the files when it needs space. */
  private static File folder(Context context) {
    File folder = new File(context.getCacheDir(), "camera");
    folder.mkdirs();
    return folder;
  }

  @Override
  public boolean onCreate() {
    File[] old = folder(getContext()).listFiles();
    if (old != null)
      for (File file : old)
        if (file.lastModified() < System.currentTimeMillis() - KEPT_MS) file.delete();
    return true;
  }

  @Override
  public ParcelFileDescriptor openFile(Uri uri, String mode) throws FileNotFoundException {
    return ParcelFileDescriptor.open(place(getContext(), uri), ParcelFileDescriptor.parseMode(mode));
  }

  @Override
  public String getType(Uri uri) {
    return Pickers.typeOf(uri.getLastPathSegment());
  }

  /** Returns the name and the size of a file. Web pages need the name to upload the file. */
  @Override
  public Cursor query(Uri uri, String[] columns, String where, String[] values, String order) {
    MatrixCursor rows = new MatrixCursor(new String[] {OpenableColumns.DISPLAY_NAME, OpenableColumns.SIZE});
    rows.addRow(new Object[] {uri.getLastPathSegment(), place(getContext(), uri).length()});
    return rows;
  }

  @Override
  public Uri insert(Uri uri, ContentValues values) {
    return null;
  }

  @Override
  public int update(Uri uri, ContentValues values, String where, String[] more) {
    return 0;
  }

  @Override
  public int delete(Uri uri, String where, String[] values) {
    return 0;
  }
}
