package registrar.services;

import java.util.concurrent.CompletableFuture;

/** Compares the user's face with their identity card. */
public interface FaceVerification {
  void start();

  /** What the server must know of the device to begin. */
  String describeDevice();

  /** Texts with a comma between them; the first is the result code. */
  CompletableFuture<String> verify(String certifyId);
}
