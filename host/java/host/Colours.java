package host;

/** Pixels of a bitmap: 0xRRGGBBAA. */
final class Colours {
  private Colours() {}

  static int rgb(int red, int green, int blue) { return red << 24 | green << 16 | blue << 8 | 0xFF; }

  /** From 0 to 1, rounded; what lies outside is cut. */
  static int of(double red, double green, double blue) { return rgb(level(red), level(green), level(blue)); }

  static int grey(double value) { return of(value, value, value); }

  private static int level(double value) { return (int) Math.round(255 * Math.max(0, Math.min(1, value))); }
}
