package registrar.services;

import java.util.concurrent.CompletableFuture;

/** Compares the user's face with the photo on their identity card. */
public interface FaceVerification {
  void start();

  /** Describes this device. The server needs this description to start a face check. */
  String describeDevice();

  /** Resolves to comma-separated texts. The first one is the result code. */
  CompletableFuture<String> verify(String certifyId);
}
