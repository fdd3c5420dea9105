package registrar.host;

import java.io.File;
import java.io.FileOutputStream;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.NoSuchFileException;
import java.nio.file.Path;
import java.nio.file.StandardCopyOption;

public final class Documents {
  private Documents() {
  }

  /** Returns the file at a path below a folder. Throws `refused` if the path leads out of the folder. */
  public static File below(File folder, String path) throws Fault {
    Path root = folder.toPath().toAbsolutePath().normalize();
    Path place = root.resolve(path).normalize();
    if (!place.startsWith(root) || place.equals(root))
      throw new Fault("refused", "\"" + path + "\" leaves the folder");
    return place.toFile();
  }

  /** Returns null if the file doesn't exist. */
  static byte[] read(File place) throws IOException {
    try {
      return Files.readAllBytes(place.toPath());
    } catch (NoSuchFileException e) {
      return null;
    }
  }

  /** Replaces a file. The old file stays until the new one is complete. */
  static void replace(File place, byte[] content) throws IOException {
    Files.createDirectories(place.toPath().getParent());
    File fresh = new File(place + ".new");
    try (FileOutputStream out = new FileOutputStream(fresh)) {
      out.write(content);
      out.getFD().sync();
    }
    // Without ATOMIC_MOVE, Java may delete the old file first.
    Files.move(fresh.toPath(), place.toPath(), StandardCopyOption.ATOMIC_MOVE);
  }
}
