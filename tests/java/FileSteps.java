import com.sun.jdi.Bootstrap;
import com.sun.jdi.VMDisconnectedException;
import com.sun.jdi.VirtualMachine;
import com.sun.jdi.connect.AttachingConnector;
import com.sun.jdi.connect.Connector;
import com.sun.jdi.event.Event;
import com.sun.jdi.event.EventSet;
import com.sun.jdi.event.MethodExitEvent;
import com.sun.jdi.request.EventRequest;
import com.sun.jdi.request.MethodExitRequest;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;
import java.util.Map;
import java.util.TreeMap;
import java.util.stream.Collectors;
import java.util.stream.Stream;

/**
 * Shows what a folder would contain if the app were killed at any moment. It connects to another JVM as a
 * debugger and pauses that JVM after each file operation. After each change it copies the folder. It prints a
 * line when it is connected.
 */
public final class FileSteps {
  /** The classes with which Java writes, renames and deletes files. */
  private static final List<String> SYSTEM =
      List.of("java.io.FileOutputStream", "java.io.FileDescriptor", "sun.nio.fs.UnixNativeDispatcher");

  /** The arguments are the process id of the JVM, the folder to watch and the folder for the copies. */
  public static void main(String[] arguments) throws Exception {
    AttachingConnector connector = Bootstrap.virtualMachineManager()
                                       .attachingConnectors()
                                       .stream()
                                       .filter(each -> each.name().equals("com.sun.jdi.ProcessAttach"))
                                       .findFirst()
                                       .orElseThrow();
    Map<String, Connector.Argument> options = connector.defaultArguments();
    options.get("pid").setValue(arguments[0]);
    VirtualMachine machine = connector.attach(options);
    for (String name : SYSTEM) {
      MethodExitRequest request = machine.eventRequestManager().createMethodExitRequest();
      request.addClassFilter(name);
      request.setSuspendPolicy(EventRequest.SUSPEND_ALL);
      request.enable();
    }
    System.out.println("follows");
    follow(machine, Path.of(arguments[1]), Path.of(arguments[2]));
  }

  private static void follow(VirtualMachine machine, Path folder, Path copies) throws Exception {
    Map<Path, String> last = contentOf(folder);
    try {
      for (int step = 0;;) {
        EventSet events = machine.eventQueue().remove();
        for (Event event : events) {
          if (!(event instanceof MethodExitEvent) || !((MethodExitEvent) event).method().isNative()) continue;
          Map<Path, String> content = contentOf(folder);
          if (!content.equals(last)) copy(content, copies.resolve(String.valueOf(step++)));
          last = content;
        }
        events.resume();
      }
    } catch (VMDisconnectedException e) {
      // The other JVM has ended.
    }
  }

  private static Map<Path, String> contentOf(Path folder) throws IOException {
    Map<Path, String> content = new TreeMap<>();
    try (Stream<Path> files = Files.walk(folder)) {
      for (Path file : files.filter(Files::isRegularFile).collect(Collectors.toList()))
        content.put(folder.relativize(file), new String(Files.readAllBytes(file), "ISO-8859-1"));
    }
    return content;
  }

  private static void copy(Map<Path, String> content, Path folder) throws IOException {
    for (Map.Entry<Path, String> file : content.entrySet()) {
      Path place = folder.resolve(file.getKey());
      Files.createDirectories(place.getParent());
      Files.write(place, file.getValue().getBytes("ISO-8859-1"));
    }
  }
}
