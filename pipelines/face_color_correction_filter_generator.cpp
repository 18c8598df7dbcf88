#include "pipelines/definition.h"

// Moves the colours of an image between red and green, and towards or away from blue, and keeps each pixel's luminance:
// in CIE XYZ it scales X and Z alone.
class FaceColorCorrectionFilter : public Generator<FaceColorCorrectionFilter> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Input<float> x_scale{"x_scale", 1, 0.2f, 5};
  Input<float> y_scale{"y_scale", 1, 0.2f, 5};
  Output<Buffer<uint8_t>> srgb_func{"srgb_func", 3};

  void generate() {
    const Var i("i");
    Func linear("linear"), encoded("encoded"), neighbours("neighbours");
    linear(i) = select(i <= 10, i * 0.000303526991f, PowBySteps(i * 0.00371712702f + 0.0521327034f, 2.4f));
    const Expr root = PowBySteps(i * 0.00392156886f, 0.416666657f);
    encoded(i) = select(i == 0, cast<uint8_t>(0), cast<uint8_t>(255.0f * (1.055f * root - 0.055f) + 0.5f));
    neighbours(i) = cast<uint16_t>(encoded(i)) | cast<uint16_t>(encoded(min(i + 1, 255))) << 8;

    const Expr r = linear(input(x, y, 0)), g = linear(input(x, y, 1)), b = linear(input(x, y, 2));
    const Expr X = 0.4124f * r + 0.3576f * g + 0.1805f * b;
    const Expr Y = 0.2126f * r + 0.7152f * g + 0.0722f * b;
    const Expr Z = 0.0193f * r + 0.1192f * g + 0.9505f * b;
    const Expr is_black = Y <= 0.0001f;  // too dark to have a colour
    const Expr luminance = select(is_black, 0.0f, Y);
    const Expr scaled_x = luminance * (select(is_black, 0.9505f, X / Y) * x_scale);
    const Expr scaled_z = luminance * (y_scale * select(is_black, 1.089f, Z / Y));

    const Expr red = 3.2406f * scaled_x - 1.5372f * luminance - 0.4986f * scaled_z;
    const Expr green = 1.8758f * luminance - 0.9689f * scaled_x + 0.0415f * scaled_z;
    const Expr blue = 0.0557f * scaled_x - 0.2040f * luminance + 1.0570f * scaled_z;

    const auto encode = [&](const Expr& value) {
      const Expr place = clamp(value, 0.0f, 1.0f) * 255.0f;
      const Expr below = cast<int>(place);
      const Expr weight = cast<int>((place - below) * 255.0f);
      return Blend(neighbours(below) & 255, neighbours(below) >> 8, weight);
    };
    srgb_func(x, y, c) = mux(c, {encode(red), encode(green), encode(blue)});

    linear.compute_root().bound(i, 0, 256).vectorize(i, 8);
    encoded.compute_root().bound(i, 0, 256).vectorize(i, 8);
    neighbours.compute_root().bound(i, 0, 256).vectorize(i, 8);
    // On the calling thread alone.
    srgb_func.bound(c, 0, 3).reorder(c, x, y).unroll(c).vectorize(x, 8, TailStrategy::GuardWithIf);
  }
};
HALIDE_REGISTER_GENERATOR(FaceColorCorrectionFilter, face_color_correction_filter)
