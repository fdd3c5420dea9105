package registrar.host;

import java.io.IOException;

/** The reason why a call has failed. `name` is one of the `HostFault` values in `src/platform/host.ts`. */
public final class Fault extends IOException {
  final String name;

  public Fault(String name, String message) {
    super(message);
    this.name = name;
  }

  Fault(String name, Throwable cause) {
    super(cause.getMessage() == null ? cause.toString() : cause.getMessage(), cause);
    this.name = name;
  }
}
