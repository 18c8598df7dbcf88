package host;

import android.graphics.Bitmap;
import java.util.stream.IntStream;

/** Colours as bitmaps take them, 0xAARRGGBB, and bitmaps of them. */
public final class Colours {
  private Colours() {}

  public interface Formula {
    int at(int x, int y);
  }

  /** Asks for the colour of each pixel, on several threads. */
  public static Bitmap draw(int width, int height, Formula colour) {
    int[] colours = new int[width * height];
    IntStream.range(0, height).parallel().forEach(y -> {
      for (int x = 0; x < width; ++x) colours[y * width + x] = colour.at(x, y);
    });
    return Bitmap.createBitmap(colours, width, height, Bitmap.Config.ARGB_8888);
  }

  public static int rgb(int red, int green, int blue) { return 0xFF << 24 | red << 16 | green << 8 | blue; }

  /** From 0 to 1, rounded; what lies outside is cut. */
  static int of(double red, double green, double blue) { return rgb(level(red), level(green), level(blue)); }

  static int grey(double value) { return of(value, value, value); }

  private static int level(double value) { return (int) Math.round(255 * Math.max(0, Math.min(1, value))); }
}
