package android.graphics;

import java.nio.ByteBuffer;
import java.util.stream.IntStream;

/**
 * Stands in for Android's own class and offers nothing that is not there, too: what compiles here compiles in an app.
 * Only ARGB_8888, the one format that the library takes, can be read. The library's bitmap functions find the pixels in
 * plain fields and a direct buffer.
 */
public final class Bitmap {
  public enum Config {
    ALPHA_8(1, 8), RGB_565(2, 4), ARGB_8888(4, 1);

    private final int pixelSize;
    private final int format;  // by which the library's bitmap functions know it

    Config(int pixelSize, int format) {
      this.pixelSize = pixelSize;
      this.format = format;
    }
  }

  private final int width;
  private final int height;
  private final int stride;
  private final int format;
  private ByteBuffer pixels;  // null once it is recycled
  int locks;
  int failLock;  // the error that the next locks answer

  /** With padded rows, as some devices have them. */
  Bitmap(int width, int height, int stride, Config config) {
    if (width < 1 || height < 1) throw new IllegalArgumentException("width and height must be > 0");
    this.width = width;
    this.height = height;
    this.stride = stride;
    format = config.format;
    pixels = ByteBuffer.allocateDirect(Math.multiplyExact(stride, height));
  }

  public static Bitmap createBitmap(int width, int height, Config config) {
    return new Bitmap(width, height, width * config.pixelSize, config);
  }

  /** Colours are 0xAARRGGBB, here and below. */
  public static Bitmap createBitmap(int[] colors, int width, int height, Config config) {
    Bitmap bitmap = createBitmap(width, height, config);
    ByteBuffer rgba = bitmap.rgba();
    IntStream.range(0, height).parallel().forEach(y -> {
      for (int i = y * width; i < (y + 1) * width; ++i) rgba.putInt(4 * i, Integer.rotateLeft(colors[i], 8));
    });
    return bitmap;
  }

  public int getWidth() { return width; }
  public int getHeight() { return height; }

  public int getPixel(int x, int y) { return Integer.rotateRight(rgba().getInt(y * stride + 4 * x), 8); }

  public void getPixels(int[] pixels, int offset, int stride, int x, int y, int width, int height) {
    ByteBuffer rgba = rgba();
    IntStream.range(0, height).parallel().forEach(row -> {
      int from = (y + row) * this.stride + 4 * x, to = offset + row * stride;
      for (int i = 0; i < width; ++i) pixels[to + i] = Integer.rotateRight(rgba.getInt(from + 4 * i), 8);
    });
  }

  public Bitmap copy(Config config, boolean isMutable) {
    ByteBuffer rgba = rgba().duplicate();
    Bitmap copy = new Bitmap(width, height, stride, config);
    copy.rgba().duplicate().put(rgba);
    return copy;
  }

  public boolean isRecycled() { return pixels == null; }

  public void recycle() {
    assert pixels != null : "recycled twice";  // harmless, but in a test it shows a mistake
    pixels = null;
  }

  ByteBuffer rgba() {
    ByteBuffer rgba = pixels;
    if (rgba == null) throw new IllegalStateException("the bitmap is recycled");
    if (format != Config.ARGB_8888.format) throw new UnsupportedOperationException("only ARGB_8888 can be read");
    return rgba;
  }
}
