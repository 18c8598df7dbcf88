package android.graphics;

import java.nio.ByteBuffer;
import java.util.stream.IntStream;

/** Pixels as the library's bitmap functions find them: plain fields and a direct buffer. */
public final class Bitmap {
  public enum Config { ARGB_8888, RGB_565, ALPHA_8 }

  public static final int FORMAT_RGBA = 1;
  public static final int FORMAT_565 = 4;
  public static final int FORMAT_ALPHA = 8;

  private int width;
  private int height;
  private int stride;
  private int format;
  private int locks;
  private int failLock;  // the error that the next locks answer
  private boolean recycled;
  private ByteBuffer pixels;

  /** With padded rows or another format, as some devices have them. */
  public Bitmap(int width, int height, int stride, int format) {
    if (width < 1 || height < 1) throw new IllegalArgumentException("width and height must be > 0");
    this.width = width;
    this.height = height;
    this.stride = stride;
    this.format = format;
    pixels = ByteBuffer.allocateDirect(Math.multiplyExact(stride, height));
  }

  public static Bitmap createBitmap(int width, int height, Config config) {
    switch (config) {
      case ARGB_8888: return new Bitmap(width, height, width * 4, FORMAT_RGBA);
      case RGB_565: return new Bitmap(width, height, width * 2, FORMAT_565);
      default: return new Bitmap(width, height, width, FORMAT_ALPHA);
    }
  }

  /** A bitmap of RGBA pixels by formula: 0xRRGGBBAA for each x and y, asked for on several threads. */
  public static Bitmap draw(int width, int height, Pixel pixel) {
    Bitmap bitmap = createBitmap(width, height, Config.ARGB_8888);
    IntStream.range(0, height).parallel().forEach(y -> {
      for (int x = 0; x < width; ++x) bitmap.pixels.putInt(y * bitmap.stride + x * 4, pixel.at(x, y));
    });
    return bitmap;
  }

  public interface Pixel {
    int at(int x, int y);
  }

  public int getWidth() { return width; }
  public int getHeight() { return height; }
  public int getLocks() { return locks; }
  public void setFailLock(int error) { failLock = error; }
  public boolean isRecycled() { return recycled; }

  /** 0xRRGGBBAA */
  public int get(int x, int y) { return pixels.getInt(y * stride + x * 4); }

  public ByteBuffer pixels() { return pixels.duplicate(); }

  public Bitmap copy() {
    Bitmap copy = new Bitmap(width, height, stride, format);
    copy.pixels().put(pixels());
    return copy;
  }

  public void recycle() {
    if (recycled) throw new IllegalStateException("recycled twice");
    recycled = true;
    pixels = null;
  }
}
