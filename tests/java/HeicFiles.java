import java.util.Arrays;
import org.robolectric.annotation.Implementation;
import org.robolectric.annotation.Implements;
import org.robolectric.shadow.api.Shadow;
import org.robolectric.util.ReflectionHelpers.ClassParameter;

/**
 * Robolectric can't decode HEIC. So the photos of the tests are JPEG files after the first 12 bytes of a HEIC
 * file, and the app gets them without these bytes.
 */
@Implements(className = HeicFiles.CONVERTER)
public final class HeicFiles {
  static final String CONVERTER = "registrar.phone.HeicPhoto";
  private static final int HEADER = 12;

  @Implementation
  protected static byte[] toJpeg(byte[] heic) throws ClassNotFoundException {
    byte[] jpeg = Arrays.copyOfRange(heic, HEADER, heic.length);
    return Shadow.directlyOn(Class.forName(CONVERTER), "toJpeg", ClassParameter.from(byte[].class, jpeg));
  }
}
