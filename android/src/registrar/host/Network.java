package registrar.host;

import java.io.IOException;
import java.net.DatagramPacket;
import java.net.DatagramSocket;
import java.net.Inet6Address;
import java.net.InetAddress;
import java.net.InetSocketAddress;
import java.net.NetworkInterface;
import java.net.SocketException;
import java.nio.ByteBuffer;
import java.security.GeneralSecurityException;
import java.security.MessageDigest;
import java.security.cert.X509Certificate;
import java.util.Arrays;
import java.util.Collections;
import javax.security.auth.x500.X500Principal;
import okhttp3.HttpUrl;
import org.json.JSONArray;

/** Information about the network and about servers. */
final class Network {
  /** The seconds from 1900 to 1970. Time servers count from 1900. */
  private static final long TO_1970 = 2_208_988_800L;

  private Network() {
  }

  static Object clockOffset(String server, int timeoutMs, Task task) throws Fault {
    task.limit(timeoutMs, "reply-timeout");
    String[] place = server.split(":");
    int port = place.length > 1 ? Integer.parseInt(place[1]) : 123;
    try (DatagramSocket socket = new DatagramSocket()) {
      task.hold(socket);
      socket.connect(new InetSocketAddress(InetAddress.getByName(place[0]), port));
      byte[] question = new byte[48];
      question[0] = 0x23; // NTP version 4, client mode
      long sent = System.currentTimeMillis();
      socket.send(new DatagramPacket(question, question.length));
      DatagramPacket answer = new DatagramPacket(new byte[48], 48);
      do socket.receive(answer);
      while (answer.getLength() < 48);
      long received = System.currentTimeMillis();
      ByteBuffer times = ByteBuffer.wrap(answer.getData());
      // Assumes that the request and the reply took equally long.
      return Math.round((moment(times, 32) - sent + moment(times, 40) - received) / 2);
    } catch (IOException e) {
      throw new Fault("unreachable", e);
    }
  }

  private static double moment(ByteBuffer times, int at) {
    long seconds = (times.getInt(at) & 0xffffffffL) - TO_1970;
    return (seconds + (times.getInt(at + 4) & 0xffffffffL) / 4294967296.0) * 1000;
  }

  static Object interfaces() throws SocketException {
    JSONArray interfaces = new JSONArray();
    for (NetworkInterface one : Collections.list(NetworkInterface.getNetworkInterfaces())) {
      JSONArray addresses = new JSONArray();
      for (InetAddress address : Collections.list(one.getInetAddresses()))
        if (!address.isLoopbackAddress() && !address.isLinkLocalAddress()) addresses.put(text(address));
      if (addresses.length() > 0) interfaces.put(Json.of("name", one.getName(), "addresses", addresses));
    }
    return interfaces;
  }

  static Object lookUp(String name) throws Fault {
    JSONArray addresses = new JSONArray();
    try {
      for (InetAddress address : InetAddress.getAllByName(name)) addresses.put(text(address));
    } catch (IOException e) {
      throw new Fault("unreachable", e);
    }
    return addresses;
  }

  /**
   * Returns an IP address as text. Removes the network interface that Java adds to some IPv6 addresses
   * ("%wlan0").
   */
  private static String text(InetAddress address) {
    String text = address.getHostAddress();
    return address instanceof Inet6Address ? text.split("%")[0] : text;
  }

  static Object certificate(String name, int port, int connectMs, Task task)
      throws IOException, GeneralSecurityException {
    HttpUrl server = new HttpUrl.Builder().scheme("https").host(name).port(port).build();
    X509Certificate own =
        (X509Certificate) Exchange.shakeHands(server, connectMs, task).peerCertificates().get(0);
    return Json.of("subject", text(own.getSubjectX500Principal()), "issuer",
        text(own.getIssuerX500Principal()), "from", own.getNotBefore().getTime(), "until",
        own.getNotAfter().getTime(), "sha1", MessageDigest.getInstance("SHA-1").digest(own.getEncoded()));
  }

  /**
   * Returns the name of a certificate's owner or issuer. The parts have the order of the certificate, which
   * Java reverses: the country first, the common name last.
   */
  private static String text(X500Principal owner) {
    String[] parts = owner.getName().split("(?<!\\\\),");
    Collections.reverse(Arrays.asList(parts));
    return String.join(", ", parts);
  }
}
