#include "pipelines/definition.h"

// Converts an image from sRGB to the CIE's L*a*b* under daylight: lightness from 0 to 100, green to red, blue to
// yellow.
class SrgbToLab : public Generator<SrgbToLab> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Output<Buffer<float>> f1{"f1", 3};

  void generate() {
    const Var code("code");
    Func linear("linear");
    const Expr log_of_code = LogBySteps(code * 0.003717127f + 0.052132703f);  // (code / 255 + 0.055) / 1.055
    linear(code) = select(code > 10, ExpBySteps(log_of_code * 2.4f, log_of_code * 3.4624681f), code * 0.00030352699f);

    const Expr red = linear(input(x, y, 0)), green = linear(input(x, y, 1)), blue = linear(input(x, y, 2));
    const Expr f_x = Compress(red * 0.4124f + green * 0.3576f + blue * 0.1805f, 1.0521089f, 0.00841738f, 8.192772f);
    const Expr f_y = Compress(red * 0.2126f + green * 0.7152f + blue * 0.0722f, 1.0000011f, 0.008855991f, 7.787009f);
    const Expr f_z = Compress(red * 0.0193f + green * 0.1192f + blue * 0.9505f, 0.9183023f, 0.009643883f, 7.1508203f);
    f1(x, y, c) = mux(c, {f_y * 116.0f - 16.0f, (f_x - f_y) * 500.0f, (f_y - f_z) * 200.0f});

    linear.compute_root().bound(code, 0, 256).vectorize(code, 8);
    Func(f1).bound(c, 0, 3);
    f1.reorder(c, x, y).unroll(c).vectorize(x, 8, TailStrategy::GuardWithIf).parallel(y);
  }

 private:
  // The cube root of the share of white, but a line for the darkest values. Scale and slope have white in them.
  static Expr Compress(const Expr& value, float scale, float darkest, float slope) {
    const Expr log = LogBySteps(value * scale);
    return select(value > darkest, ExpBySteps(log * 0.33333334f, log * 0.48089835f), value * slope + 0.13793103f);
  }
};
HALIDE_REGISTER_GENERATOR(SrgbToLab, srgb_to_lab)
