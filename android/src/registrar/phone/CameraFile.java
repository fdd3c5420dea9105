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

/** Lends the camera app a file for each photo or film. Pages read it late, so it stays with the process. */
public final class CameraFile extends ContentProvider {
  static Uri fresh(Context context, String ending) {
    return Uri.parse("content://" + context.getPackageName() + ".camera/" + UUID.randomUUID() + ending);
  }

  static boolean isTaken(Context context, Uri uri) {
    return place(context, uri).length() > 0;
  }

  private static File place(Context context, Uri uri) {
    return new File(folder(context), uri.getLastPathSegment());
  }

  /** The system may take it away with the cache. */
  private static File folder(Context context) {
    File folder = new File(context.getCacheDir(), "camera");
    folder.mkdirs();
    return folder;
  }

  @Override
  public boolean onCreate() {
    File[] old = folder(getContext()).listFiles();
    if (old != null)
      for (File file : old) file.delete();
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

  /** Pages send files by their names. */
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
