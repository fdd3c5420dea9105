package registrar.host;

/** Why a call has failed, by the names of `HostFault` in `src/platform/host.ts`. */
public final class Fault extends Exception {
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
