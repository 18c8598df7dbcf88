package android.graphics;

/** What tests do with bitmaps and an app can't. */
public final class Bitmaps {
  private Bitmaps() {}

  /** RGBA as it lies in memory, the top row first. */
  public static byte[] bytes(Bitmap bitmap) {
    byte[] bytes = new byte[bitmap.rgba().capacity()];
    bitmap.rgba().duplicate().get(bytes);
    return bytes;
  }

  /** The same picture with longer rows, as some devices have them. */
  public static Bitmap padded(Bitmap bitmap) {
    int width = bitmap.getWidth(), height = bitmap.getHeight(), stride = 4 * width + 8;
    Bitmap padded = new Bitmap(width, height, stride, Bitmap.Config.ARGB_8888);
    for (int y = 0; y < height; ++y) padded.rgba().put(y * stride, bytes(bitmap), 4 * width * y, 4 * width);
    return padded;
  }

  public static int locks(Bitmap bitmap) { return bitmap.locks; }

  /** Lets the library's next locks fail with this error. */
  public static void failLocks(Bitmap bitmap, int error) { bitmap.failLock = error; }
}
