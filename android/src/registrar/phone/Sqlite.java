package registrar.phone;

import android.database.Cursor;
import android.database.sqlite.SQLiteCursor;
import android.database.sqlite.SQLiteDatabase;
import android.database.sqlite.SQLiteProgram;
import java.io.File;
import registrar.host.Databases;

/** A database of Android's own SQLite. */
final class Sqlite implements Databases.Database {
  private final SQLiteDatabase database;

  Sqlite(File file) {
    int flags = SQLiteDatabase.CREATE_IF_NECESSARY | SQLiteDatabase.NO_LOCALIZED_COLLATORS;
    // The empty error handler keeps a damaged file. Android's default handler would delete it.
    database = SQLiteDatabase.openDatabase(file.getPath(), null, flags, damaged -> {});
  }

  @Override
  public void begin() {
    database.beginTransactionNonExclusive();
  }

  @Override
  public void run(String sql, Object[] values, Databases.Rows rows) {
    // Other methods of Android's SQLite either return no rows or accept only texts as values.
    SQLiteDatabase.CursorFactory bound = (own, driver, table, query) -> {
      bind(query, values);
      return new SQLiteCursor(driver, table, query);
    };
    try (Cursor found = database.rawQueryWithFactory(bound, sql, null, null)) {
      String[] columns = found.getColumnNames();
      // Android runs the statement when the first row is read. So this loop is also needed for statements
      // without rows.
      while (found.moveToNext()) rows.add(columns, row(found));
    }
  }

  private static void bind(SQLiteProgram query, Object[] values) {
    for (int i = 0; i < values.length; i++) {
      Object value = values[i];
      if (value == null) query.bindNull(i + 1);
      else if (value instanceof Long) query.bindLong(i + 1, (Long) value);
      else if (value instanceof Double) query.bindDouble(i + 1, (Double) value);
      else if (value instanceof byte[]) query.bindBlob(i + 1, (byte[]) value);
      else query.bindString(i + 1, value.toString());
    }
  }

  private static Object[] row(Cursor found) {
    Object[] row = new Object[found.getColumnCount()];
    for (int i = 0; i < row.length; i++) row[i] = value(found, i);
    return row;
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

  @Override
  public void commit() {
    database.setTransactionSuccessful();
    database.endTransaction();
  }

  @Override
  public void close() {
    if (database.inTransaction()) database.endTransaction();
    database.close();
  }
}
