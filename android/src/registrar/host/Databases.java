package registrar.host;

import android.database.Cursor;
import android.database.sqlite.SQLiteCursor;
import android.database.sqlite.SQLiteDatabase;
import android.database.sqlite.SQLiteProgram;
import java.io.Closeable;
import java.io.File;
import java.io.IOException;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;

/** The databases of Android's own SQLite. */
public final class Databases {
  private static final int FLAGS = SQLiteDatabase.CREATE_IF_NECESSARY | SQLiteDatabase.NO_LOCALIZED_COLLATORS;

  private final File folder;

  public Databases(File folder) {
    this.folder = folder;
  }

  /** Runs all statements in one transaction. */
  Object run(JSONObject job) throws Fault, IOException, JSONException {
    File file = Documents.below(folder, job.getString("file"));
    folder.mkdirs();
    JSONArray statements = job.getJSONArray("statements");
    JSONArray answers = new JSONArray();
    // The empty error handler keeps a damaged file. Android's default handler would delete it.
    try (SQLiteDatabase database = SQLiteDatabase.openDatabase(file.getPath(), null, FLAGS, damaged -> {})) {
      database.beginTransactionNonExclusive();
      // With `finally`, an error at the end of the transaction would hide the error of a statement.
      try (Closeable end = database::endTransaction) {
        for (int i = 0; i < statements.length(); i++) answers.put(run(database, statements.getJSONObject(i)));
        database.setTransactionSuccessful();
      }
    }
    return answers;
  }

  private static JSONArray run(SQLiteDatabase database, JSONObject statement) throws JSONException {
    // Other methods of Android's SQLite either return no rows or accept only texts as values.
    SQLiteDatabase.CursorFactory bound = (own, driver, table, query) -> {
      bind(query, statement.optJSONArray("values"));
      return new SQLiteCursor(driver, table, query);
    };
    JSONArray rows = new JSONArray();
    try (Cursor found = database.rawQueryWithFactory(bound, statement.getString("sql"), null, null)) {
      // Android runs the statement when the first row is read. So this loop is also needed for statements
      // without rows.
      while (found.moveToNext()) {
        Object[] row = new Object[found.getColumnCount() * 2];
        for (int i = 0; i < found.getColumnCount(); i++) {
          row[2 * i] = found.getColumnName(i);
          row[2 * i + 1] = value(found, i);
        }
        rows.put(Json.of(row));
      }
    }
    return rows;
  }

  private static void bind(SQLiteProgram query, JSONArray values) {
    for (int i = 0; values != null && i < values.length(); i++) {
      Object value = values.opt(i);
      if (value == JSONObject.NULL) query.bindNull(i + 1);
      else if (value instanceof Double) query.bindDouble(i + 1, (Double) value);
      else if (value instanceof Number) query.bindLong(i + 1, ((Number) value).longValue());
      else if (value instanceof byte[]) query.bindBlob(i + 1, (byte[]) value);
      else query.bindString(i + 1, value.toString());
    }
  }

  private static Object value(Cursor found, int column) {
    switch (found.getType(column)) {
      case Cursor.FIELD_TYPE_INTEGER:
        return found.getLong(column);
      case Cursor.FIELD_TYPE_FLOAT:
        return found.getDouble(column);
      case Cursor.FIELD_TYPE_STRING:
        return found.getString(column);
      case Cursor.FIELD_TYPE_BLOB:
        return found.getBlob(column);
      default:
        return null;
    }
  }

  boolean has(String file) throws Fault {
    return Documents.below(folder, file).exists();
  }

  Object delete(String file) throws Fault {
    SQLiteDatabase.deleteDatabase(Documents.below(folder, file));
    return null;
  }
}
