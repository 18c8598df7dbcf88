/*
 * Marks skin pixels with 1 and others with 0, sums the marks along each row and then over the
 * rows, and divides by the number of pixels.
 */
#include "pipelines/skin_color.h"

// The share of an image's pixels that have the colour of skin.
class SkinColorPercentage : public Generator<SkinColorPercentage> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Output<Buffer<float>> result{"result", 0};

  void generate() {
    const SkinColor color(input(x, y, 0), input(x, y, 1), input(x, y, 2));
    Func is_skin("is_skin"), skin_in_row("skin_in_row"), skin_pixels("skin_pixels");
    is_skin(x, y) = cast<int>(color.IsLikely() && color.cb_minus_cr <= -39.0f);

    const RDom column(0, input.width()), row(0, input.height());
    skin_in_row(y) += is_skin(column, y);
    skin_pixels() += skin_in_row(row);
    result() = cast<float>(skin_pixels()) / cast<float>(input.width() * input.height());

    // 12 megapixels: 10 ms, 2 ms on 8 cores.
    skin_in_row.compute_root();
    // All 16 lanes add to the sum of one row, which Halide vectorizes only as an atomic update.
    // The guard lets the width be no multiple of 16.
    skin_in_row.update().atomic().vectorize(column, 16, TailStrategy::GuardWithIf).parallel(y);
    skin_pixels.compute_root();
  }
};
HALIDE_REGISTER_GENERATOR(SkinColorPercentage, skin_color_percentage)
