package host;

/** Smooth noise from a seed, the same at every size that a picture is drawn in. */
final class Noise {
  private Noise() {}

  /** 0 to 1, one hump a unit. */
  static double smooth(double x, double y, double seed) {
    double i = Math.floor(x), j = Math.floor(y), u = ease(x - i), v = ease(y - j);
    return (lattice(i, j, seed) * (1 - u) + lattice(i + 1, j, seed) * u) * (1 - v)
        + (lattice(i, j + 1, seed) * (1 - u) + lattice(i + 1, j + 1, seed) * u) * v;
  }

  /** Five octaves, 0 to 1. */
  static double fractal(double x, double y, double seed) {
    double sum = 0;
    for (int k = 0; k < 5; ++k) sum += smooth(x * (1 << k), y * (1 << k), seed + k) / (2 << k);
    return sum / 0.96875;
  }

  /** An edge between two values, soft at both ends. */
  static double smoothstep(double from, double to, double x) {
    return ease(Math.max(0, Math.min(1, (x - from) / (to - from))));
  }

  private static double lattice(double i, double j, double seed) {
    double value = Math.abs(Math.sin(127.1 * i + 311.7 * j + 74.7 * seed) * 43758.5453);
    return value - Math.floor(value);
  }

  private static double ease(double f) { return f * f * (3 - 2 * f); }
}
