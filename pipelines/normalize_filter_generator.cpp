#include "pipelines/definition.h"

// Stretches the values of each channel so that the darkest in the whole input becomes 0 and the brightest 255, for some
// ranges 254. Input and result may be one buffer.
class NormalizeFilter : public Generator<NormalizeFilter> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Output<Buffer<uint8_t>> result{"result", 3};

  void generate() {
    Func current_black("current_black"), current_white("current_white"), white_point_scale("white_point_scale");
    const RDom pixel(0, input.width(), 0, input.height());
    const Expr value = input(pixel.x, pixel.y, c);
    current_black(c) = cast<uint8_t>(255);
    current_black(c) = min(current_black(c), value);
    current_white(c) = cast<uint8_t>(0);
    current_white(c) = max(current_white(c), value);

    const Expr range = current_white(c) - current_black(c);
    white_point_scale(c) = select(current_white(c) > current_black(c), 255.0f / range, 1.0f);
    result(x, y, c) = cast<uint8_t>(white_point_scale(c) * (input(x, y, c) - current_black(c)));

    for (Func extreme : {current_black, current_white}) {
      extreme.compute_root();
      extreme.update().atomic().vectorize(pixel.x, 32, TailStrategy::GuardWithIf);
    }
    white_point_scale.compute_root();
    result.vectorize(x, 32, TailStrategy::GuardWithIf).parallel(y);
  }
};
HALIDE_REGISTER_GENERATOR(NormalizeFilter, normalize_filter)
