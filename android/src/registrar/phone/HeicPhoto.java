package registrar.phone;

import android.graphics.Bitmap;
import android.graphics.ImageDecoder;
import android.util.Size;
import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.nio.ByteBuffer;
import java.nio.charset.StandardCharsets;

/** Converts photos in the format HEIC, which web views can't show. Needs Android 9. */
final class HeicPhoto {
  private static final int QUALITY = 90;
  private static final int BYTES_PER_PIXEL = 4;

  private HeicPhoto() {
  }

  /** Checks the content, because the name of a photo can have a wrong ending. */
  static boolean isHeic(byte[] file) {
    return file.length > 12
        && new String(file, 4, 8, StandardCharsets.ISO_8859_1).matches("ftyp(he..|mif1|msf1)");
  }

  /**
   * Returns the photo as a JPEG, with the right side up. Returns null if the phone can't decode it, or if it
   * needs too much memory.
   */
  static byte[] toJpeg(byte[] heic) {
    try {
      ImageDecoder.Source source = ImageDecoder.createSource(ByteBuffer.wrap(heic));
      Bitmap photo = ImageDecoder.decodeBitmap(source, (decoder, info, same) -> {
        requireMemory(info.getSize());
        decoder.setAllocator(ImageDecoder.ALLOCATOR_SOFTWARE);
      });
      ByteArrayOutputStream jpeg = new ByteArrayOutputStream();
      // Android can't compress a photo with 10 bits per colour. A copy with 8 bits works.
      boolean isDone = photo.compress(Bitmap.CompressFormat.JPEG, QUALITY, jpeg)
          || photo.copy(Bitmap.Config.ARGB_8888, false).compress(Bitmap.CompressFormat.JPEG, QUALITY, jpeg);
      photo.recycle();
      return isDone ? jpeg.toByteArray() : null;
    } catch (IOException | RuntimeException | OutOfMemoryError e) {
      return null;
    }
  }

  /**
   * Android ends an app that uses too much memory for pixels, instead of throwing an error. So this method
   * throws the error. The limit of the heap shows how much memory this phone has for an app.
   */
  private static void requireMemory(Size photo) {
    long needed = (long) BYTES_PER_PIXEL * photo.getWidth() * photo.getHeight();
    if (needed > Runtime.getRuntime().maxMemory() / 2) throw new OutOfMemoryError();
  }
}
