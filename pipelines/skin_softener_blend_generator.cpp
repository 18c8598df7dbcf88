#include "pipelines/definition.h"

// Moves a photo towards a finely smoothed version of it, and from there towards a coarsely smoothed one, as far as the
// mask and the two strengths say. The output may be the photo itself.
class SkinSoftenerBlend : public Generator<SkinSoftenerBlend> {
 public:
  Input<Buffer<uint8_t>> blurred_image_coarse{"blurred_image_coarse", 3};
  Input<Buffer<uint8_t>> blurred_image_fine{"blurred_image_fine", 3};
  Input<Buffer<uint8_t>> input{"input", 3};
  Input<Buffer<uint8_t>> mask{"mask", 2};
  Input<float> scale_coarse{"scale_coarse"};
  Input<float> scale_fine{"scale_fine"};
  Output<Buffer<uint8_t>> output{"output", 3};

  void generate() {
    const auto level = [](const Func& image) { return cast<int16_t>(image(x, y, c)); };
    const Expr coarse = level(blurred_image_coarse), fine = level(blurred_image_fine), own = level(input);
    const Expr mask_coarse = cast<int>(Weight(scale_coarse)), mask_fine = cast<int>(Weight(scale_fine));
    const Expr sum = mask_coarse * cast<int>(coarse - fine) + mask_fine * cast<int>(fine - own);
    Func softened("softened");
    const Expr sum_scaled = cast<int16_t>((sum + 8192) >> 14);
    softened(x, y, c) = saturating_cast<uint8_t>(own + sum_scaled);
    output(x, y, c) = softened(x, y, c);

    output.bound(c, 0, 3).reorder(x, c, y).parallel(y);
    VectorizeRows(output, 8, 32);
    // A whole row, before any of the output is written: its last two vectors may overlap.
    softened.compute_at(output, y).reorder(c, x, y).unroll(c);
    softened.vectorize(x, natural_vector_size<uint8_t>(), TailStrategy::GuardWithIf);
  }

 private:
  // Of a pixel, out of 16384.
  Expr Weight(const Expr& scale) {
    const Expr strength = clamp(ZeroIfNan(scale), 0.0f, 1.0f);
    const Expr product = cast<uint32_t>(strength * 16384.0f + 0.5f) * (257 * cast<uint32_t>(mask(x, y))) + 32768;
    return cast<int16_t>((product + (product >> 16)) >> 16);
  }
};
HALIDE_REGISTER_GENERATOR(SkinSoftenerBlend, skin_softener_blend)
