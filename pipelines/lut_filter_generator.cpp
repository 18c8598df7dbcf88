#include "pipelines/definition.h"

// Maps every channel value through a tone table. At strength 1 the table has its full effect, at 0 none.
class LutFilter : public Generator<LutFilter> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Input<Buffer<uint8_t>> lut{"lut", 1};
  Input<float> strength{"strength", 1, 0, 1};
  Output<Buffer<uint8_t>> output{"output", 3};

  void generate() {
    const Var value("value");
    Func table("table");
    table(value) = Blend(value, lut(value), cast<uint8_t>(clamp(strength, 0, 1) * 255));
    output(x, y, c) = table(input(x, y, c));

    lut.dim(0).set_bounds(0, 256);
    input.dim(2).set_bounds(0, 3);
    output.dim(2).set_bounds(0, 3);

    table.compute_root().vectorize(value, 16);
    output.reorder(x, c, y).unroll(x, 8, TailStrategy::GuardWithIf).parallel(y);
  }
};
HALIDE_REGISTER_GENERATOR(LutFilter, lut_filter)
