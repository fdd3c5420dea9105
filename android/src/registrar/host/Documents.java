package registrar.host;

import java.io.File;
import java.io.FileOutputStream;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.NoSuchFileException;
import java.nio.file.Path;
import java.nio.file.StandardCopyOption;

/** Files below a folder. */
public final class Documents {
  private Documents() {
  }

  /** The place of a path below a folder; a path that leads out of it is refused. */
  public static File below(File folder, String path) throws Fault {
    Path root = folder.toPath().toAbsolutePath().normalize();
    Path place = root.resolve(path).normalize();
    if (!place.startsWith(root) || place.equals(root))
      throw new Fault("refused", "\"" + path + "\" leaves the folder");
    return place.toFile();
  }

  /**
   * Whether the address of a file, as another app has answered it, leads to that app or a third one. A path,
   * or this app's own provider, would open files that only this app may open.
   */
  public static boolean isForeign(String scheme, String authority, String own) {
    // The system reads what stands before the name as the number of a user.
    return "content".equals(scheme) && authority != null
        && !authority.substring(authority.lastIndexOf('@') + 1).equals(own);
  }

  /** None where there is no such file. */
  static byte[] read(File place) throws IOException {
    try {
      return Files.readAllBytes(place.toPath());
    } catch (NoSuchFileException e) {
      return null;
    }
  }

  /** The old file stays until the new one is complete. */
  static void replace(File place, byte[] content) throws IOException {
    Files.createDirectories(place.toPath().getParent());
    File fresh = new File(place + ".new");
    try (FileOutputStream out = new FileOutputStream(fresh)) {
      out.write(content);
      out.getFD().sync();
    }
    // Java's plain way to replace a file deletes the old one first.
    Files.move(fresh.toPath(), place.toPath(), StandardCopyOption.ATOMIC_MOVE);
  }
}
