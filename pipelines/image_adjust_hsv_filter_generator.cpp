#include "pipelines/definition.h"

// Recolours the pixels whose hue lies in one sector of the hue circle, with soft edges. Hues are in units of 180
// degrees. The output may be the input itself.
class ImageAdjustHsvFilter : public Generator<ImageAdjustHsvFilter> {
 public:
  Input<Buffer<int16_t>> hue{"hue", 2};
  Input<Buffer<uint8_t>> input{"input", 3};
  // Column k, row c: what channel k gives to channel c; column 3 is added. Stored edits with a turned hue rely on this
  // reading, though the engine fills its matrices the other way round.
  Input<Buffer<float>> matrix{"matrix", 2};
  Input<Buffer<uint16_t>> saturation{"saturation", 2};
  Input<float> hue_center_angle_in_degrees{"hue_center_angle_in_degrees"};
  Input<float> hue_inner_range{"hue_inner_range"};
  Input<float> hue_outer_range{"hue_outer_range"};
  Input<float> range_scale{"range_scale"};
  Output<Buffer<uint8_t>> image_adjust_hsv{"image_adjust_hsv", 3};

  void generate() {
    Func dist("dist"), old_color("old_color");
    dist(x, y) = Weight(cast<float>(hue(x, y)), cast<float>(saturation(x, y)));
    old_color(x, y, c) = input(x, y, c) * 0.00392156886f;

    const Expr new_color = matrix(0, c) * old_color(x, y, 0) + matrix(1, c) * old_color(x, y, 1) +
                           matrix(2, c) * old_color(x, y, 2) + matrix(3, c);
    image_adjust_hsv(x, y, c) = ToByte((1.0f - dist(x, y)) * old_color(x, y, c) + dist(x, y) * new_color);

    // 12 megapixels: 20 ms, 3 ms on 8 cores.
    image_adjust_hsv.bound(c, 0, 3).reorder(x, c, y).unroll(c).parallel(y);
    // Whole rows, read before any of the output is written.
    dist.compute_at(image_adjust_hsv, y).vectorize(x, 8, TailStrategy::GuardWithIf);
    old_color.compute_at(image_adjust_hsv, y).vectorize(x, 8, TailStrategy::GuardWithIf);
    VectorizeRows(image_adjust_hsv, 4, 8);
  }

 private:
  Expr Weight(const Expr& hue, const Expr& saturation) {
    const auto smooth_step = [](const Expr& u) { return (u * (u * u)) * (u * (6.0f * u - 15.0f) + 10.0f); };
    const Expr inner = clamp(hue_inner_range, 0.0f, 1.0f);
    const Expr outer = max(min(hue_outer_range, 1.0f), inner + 0.01f);
    const Expr difference = hue * (1.0f / 32768) - hue_center_angle_in_degrees * 0.00555555569f;
    const Expr around = select(difference > 1, difference - 2.0f, difference < -1, difference + 2.0f, difference);
    const Expr distance = select(saturation == 0, 1.0f, abs(around));  // grey is far from every hue
    const Expr outside = clamp((distance - inner) / (outer - inner), 0.0f, 1.0f);
    const Expr colourful = clamp(ZeroIfNan(range_scale) * (saturation * 1.52590219e-05f), 0.0f, 1.0f);
    return smooth_step(colourful) * (1.0f - smooth_step(outside));
  }
};
HALIDE_REGISTER_GENERATOR(ImageAdjustHsvFilter, image_adjust_hsv_filter)
