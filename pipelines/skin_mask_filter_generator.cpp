#include "pipelines/face_geometry.h"
#include "pipelines/skin_color.h"

// How much each pixel around a face is its skin: 255 near the middle in the face's own colour, less with the distance
// from either. Hue and saturation are taken from a blurred picture, the value from the sharp one.
class SkinMaskFilter : public Generator<SkinMaskFilter> {
 public:
  Input<Buffer<uint8_t>> blurred_input{"blurred_input", 3};
  Input<Buffer<uint8_t>> input{"input", 3};
  FaceEllipse face;
  // As face_skin_color measures them.
  Input<float> hue_mean{"hue_mean"}, hue_standard_deviation{"hue_standard_deviation"};
  Input<float> saturation_mean{"saturation_mean"}, saturation_standard_deviation{"saturation_standard_deviation"};
  Input<float> value_mean{"value_mean"}, value_standard_deviation{"value_standard_deviation"};
  Output<Buffer<uint8_t>> output{"output", 2};

  void generate() {
    output(x, y) = cast<uint8_t>(cast<int>(ColorMatch() * Closeness() * 255.0f + 0.5f));

    // A megapixel: 1.8 ms, 0.7 ms on 8 cores.
    const Var row("row");
    const Expr is_large = output.width() >= 8 && output.height() >= 4;
    output.specialize(is_large).vectorize(x, 8, TailStrategy::GuardWithIf).parallel(y);
    output.vectorize(x, 4).split(y, y, row, 4);  // asks for 4 rows as well
  }

 private:
  // 1 inside an ellipse around the face, 0 outside a larger one.
  Expr Closeness() {
    face.Fit(input.width(), input.height());
    const Expr right = cast<float>(x) - face.center_x, down = cast<float>(y) - face.center_y;
    const Expr along = face.cosine * right - face.sine * down, across = face.sine * right + face.cosine * down;
    const float narrowness = 1.3333334f;
    const Expr distance = sqrt(along * (along * narrowness) * narrowness + across * across);

    const Expr beyond = max(distance - face.radius * 1.25f, 0.0f) * (1.0f / (face.radius * 0.75f));
    const Expr s = 1.0f - beyond;
    const Expr smooth_step = s * (s * s) * (s * (s * 6.0f - 15.0f) + 10.0f);
    return select(distance < face.radius + face.radius, smooth_step, 0.0f);
  }

  // 1 for the colour of the face's skin, 0 for colours too many standard deviations away.
  Expr ColorMatch() {
    const float byte = 0.003921568859f;  // 1 / 255
    const Expr red = blurred_input(x, y, 0) * byte, green = blurred_input(x, y, 1) * byte,
               blue = blurred_input(x, y, 2) * byte;
    const PerceptualHsv blurred(red, green, blue, green - blue, blue - red, red - green);
    const Expr value = max(input(x, y, 0), input(x, y, 1), input(x, y, 2)) * byte;

    const auto scale = [](const Expr& deviation, float deviations) {
      return select(deviation < 1e-7f, 1.0f, 1.0f / (deviation * deviations));
    };
    const Expr turn = blurred.hue - hue_mean;  // the shorter way round
    const Expr hue_difference =
        select(blurred.hue < hue_mean - 1.0f, turn + 2.0f, select(blurred.hue < hue_mean + 1.0f, turn, turn - 2.0f));
    const Expr h = scale(hue_standard_deviation, 6) * hue_difference;
    const Expr s = scale(saturation_standard_deviation, 4) * (blurred.saturation - saturation_mean);
    const Expr v = scale(value_standard_deviation, 4) * (value - value_mean - value_standard_deviation);

    const float of_diagonal = 0.57735026f;  // 1 / sqrt(3)
    const Expr match = clamp(sqrt(h * h + s * s + v * v) * of_diagonal * -1.3333334f + 1.0f, 0.0f, 1.0f);
    return match * match * (3.0f - (match + match));
  }
};
HALIDE_REGISTER_GENERATOR(SkinMaskFilter, skin_mask_filter)
