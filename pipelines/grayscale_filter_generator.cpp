#include "pipelines/definition.h"

// The luma of an RGB image, by the weights that HDTV gives the colours.
class GrayscaleFilter : public Generator<GrayscaleFilter> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Output<Buffer<uint8_t>> grayscale{"grayscale", 2};

  void generate() {
    const auto channel = [this](int c) { return cast<uint32_t>(input(x, y, c)); };
    const Expr sum = 13936 * channel(0) + 46868 * channel(1) + 4731 * channel(2) + 32768;
    grayscale(x, y) = cast<uint8_t>((sum + 1 + (sum >> 16)) >> 16);  // sum / 65535, exactly

    grayscale.parallel(y);
    VectorizeRows(grayscale, 8, 32);
  }
};
HALIDE_REGISTER_GENERATOR(GrayscaleFilter, grayscale_filter)
