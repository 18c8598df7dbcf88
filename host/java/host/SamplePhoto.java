package host;

import android.graphics.Bitmap;

/** A landscape by formula, with something for every effect: clouds, hills, water, and a few strong colours. */
final class SamplePhoto {
  private static final int WIDTH = 1600, HEIGHT = 1067;
  private static final double HORIZON = 0.62;

  private SamplePhoto() {}

  static Bitmap draw() {
    return Colours.draw(WIDTH, HEIGHT, (px, py) -> {
      double x = (double) px / HEIGHT, y = (double) py / HEIGHT;
      double[] c = y < HORIZON ? land(x, y) : water(x, y);
      double grain = (Noise.smooth(px, py, 0) - 0.5) * 0.012;
      return Colours.of(c[0] + grain, c[1] + grain, c[2] + grain);
    });
  }

  private static double[] land(double x, double y) {
    double[] c = sky(x, y);
    for (int hill = 0; hill < 3; ++hill) {
      double ridge = Noise.fractal(x * (1.6 + hill) + 7 * hill, 3 + hill, 0) - 0.45;
      double top = 0.44 + 0.055 * hill + (0.13 - 0.035 * hill) * ridge;
      if (y < top) continue;
      double texture = Noise.fractal(x * 34, y * 60 + hill * 9, 0);
      double light = 0.55 + 0.75 * texture - 0.5 * (y - top);
      double[][] colours = {{0.42, 0.50, 0.62}, {0.33, 0.44, 0.36}, {0.30, 0.40, 0.16}};
      c = scaled(colours[hill], light);
      // Poppies on the nearest hill.
      boolean poppy = hill == 2 && Noise.smooth((int) (x * 190), (int) (y * 210), 0) > 0.955;
      if (poppy) c = new double[] {0.85 * light + 0.1, 0.12, 0.08};
    }
    return house(x, y, c);
  }

  private static double[] house(double x, double y, double[] behind) {
    double u = (x - 0.98) / 0.07, v = (y - 0.555) / 0.05;
    if (Math.abs(u) < 1 && v > 0 && v < 1) {
      boolean window = Math.abs(Math.abs(u) - 0.5) < 0.16 && v > 0.3 && v < 0.65;
      return window ? new double[] {0.12, 0.13, 0.17} : new double[] {0.93 - 0.12 * (u > 0 ? u : 0), 0.88, 0.78};
    }
    if (v <= 0 && v > -0.7 && Math.abs(u) < 1.15 + v * 0.9) return new double[] {0.72, 0.20, 0.12};
    return behind;
  }

  private static double[] sky(double x, double y) {
    double height = 1 - y / HORIZON;
    double[] blue = {0.62 - 0.42 * height, 0.76 - 0.34 * height, 0.92 - 0.16 * height};
    double cloud = Noise.smoothstep(0.47, 0.69, Noise.fractal(x * 2.3 + 3, y * 5.5, 106));
    double lit = 0.72 + 0.32 * Noise.fractal(x * 3 + 4, y * 7 - 0.35, 0);
    double[] white = {Math.min(1, lit * 1.04), Math.min(1, lit), Math.min(1, lit * 0.99 + 0.02)};
    double sun = Math.exp(-30 * ((x - 0.3) * (x - 0.3) + (y - 0.16) * (y - 0.16)));
    double[] c = mixed(blue, white, cloud);
    return new double[] {c[0] + 0.35 * sun, c[1] + 0.28 * sun, c[2] + 0.12 * sun};
  }

  private static double[] water(double x, double y) {
    double depth = (y - HORIZON) / (1 - HORIZON);
    double ripple = (Noise.fractal(x * 9, y * 90 / (0.35 + depth), 0) - 0.5) * (0.02 + 0.07 * depth);
    double[] mirrored = land(x + ripple, Math.max(0, HORIZON - 0.001 - (y - HORIZON) * 1.25 + ripple));
    double[] c = mixed(mirrored, new double[] {0.05, 0.17, 0.22}, 0.28 + 0.3 * depth);
    return boat(x, y, c);
  }

  private static double[] boat(double x, double y, double[] behind) {
    double u = (x - 0.52) / 0.075, v = (y - 0.80) / 0.022;
    if (v > 0 && v < 1 && Math.abs(u) < 1 - 0.25 * v) return new double[] {0.95, 0.62, 0.06};
    double mast = (0.80 - y) / 0.13;
    if (mast > 0.05 && mast < 1 && u > 0.02 && u < 0.9 * (1 - mast)) return new double[] {0.97, 0.96, 0.93};
    return behind;
  }

  private static double[] scaled(double[] c, double s) { return new double[] {c[0] * s, c[1] * s, c[2] * s}; }

  private static double[] mixed(double[] a, double[] b, double t) {
    return new double[] {a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t, a[2] + (b[2] - a[2]) * t};
  }
}
