package registrar.host;

import java.io.File;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;

public final class Databases {
  /** Opens SQLite databases. Android and the tests have different implementations. */
  public interface Engine {
    Database open(File file) throws Exception;
  }

  public interface Database extends AutoCloseable {
    void begin() throws Exception;

    /**
     * Runs one statement and adds its rows to `rows`. All values are Long, Double, String, byte[] or null.
     */
    void run(String sql, Object[] values, Rows rows) throws Exception;

    void commit() throws Exception;

    /** Closes the database. This also rolls back a transaction that wasn't committed. */
    @Override void close() throws Exception;
  }

  public static final class Rows {
    private final JSONArray rows = new JSONArray();

    public void add(String[] columns, Object[] values) {
      Object[] row = new Object[columns.length * 2];
      for (int i = 0; i < columns.length; i++) {
        row[2 * i] = columns[i];
        row[2 * i + 1] = values[i];
      }
      rows.put(Json.of(row));
    }
  }

  private static final String[] PARTS = {"", "-journal", "-wal", "-shm"};

  private final File folder;
  private final Engine engine;

  public Databases(File folder, Engine engine) {
    this.folder = folder;
    this.engine = engine;
  }

  /** Runs all statements in one transaction. */
  Object run(JSONObject job) throws Exception {
    File file = Documents.below(folder, job.getString("file"));
    folder.mkdirs();
    JSONArray statements = job.getJSONArray("statements");
    JSONArray answers = new JSONArray();
    try (Database database = engine.open(file)) {
      database.begin();
      for (int i = 0; i < statements.length(); i++) {
        JSONObject statement = statements.getJSONObject(i);
        Rows rows = new Rows();
        database.run(statement.getString("sql"), values(statement.optJSONArray("values")), rows);
        answers.put(rows.rows);
      }
      database.commit();
    }
    return answers;
  }

  private static Object[] values(JSONArray given) throws JSONException {
    Object[] values = new Object[given == null ? 0 : given.length()];
    for (int i = 0; i < values.length; i++) {
      Object value = given.get(i);
      if (value instanceof Integer) values[i] = ((Integer) value).longValue();
      else values[i] = value == JSONObject.NULL ? null : value;
    }
    return values;
  }

  boolean has(String file) throws Fault {
    return Documents.below(folder, file).exists();
  }

  Object delete(String file) throws Fault {
    for (String part : PARTS) Documents.below(folder, file + part).delete();
    return null;
  }
}
