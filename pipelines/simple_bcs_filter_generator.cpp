/*
 * Computes brightness, contrast and saturation in floating point just once per table entry; a
 * pixel then costs one luminance and three look-ups. Saturation comes first, then brightness, then
 * contrast, and each works on the result of the one before, so their order shapes the colours. The
 * table is complete before the parallel loop over the rows begins, and each row computes its own
 * luminance.
 */
#include "pipelines/definition.h"

// Brightness, contrast and saturation. A channel's result depends only on its value and the pixel's luminance: tables
// over both are filled for each call, one for red and one for the others.
class SimpleBcsFilter : public Generator<SimpleBcsFilter> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Input<float> brightness{"brightness", 0, -1, 1};
  Input<float> contrast{"contrast", 0, -1, 1};
  // Counts only where saturation rises: with 1 red gains as much as the others, with 0 it keeps
  // its distance from grey.
  Input<float> red_saturation_scale{"red_saturation_scale", 1, 0, 1};
  Input<float> saturation{"saturation", 0, -1, 1};
  Output<Buffer<uint8_t>> bcs{"bcs", 3};

  void generate() {
    const Expr contrast_strength = contrast * select(contrast < 0, 0.5f, 0.8f);

    const Var value("value"), light("light");
    // Value runs to 255 and light to 510, so both become 0 to 1.
    const Expr level = value * 0.00392156886f, grey = light * 0.00196078443f;
    const Expr saturated = clamp(grey + (level - grey) * SaturationFactor(contrast_strength), 0.0f, 1.0f);
    Func bcs_lut("bcs_lut"), luminance("luminance");
    bcs_lut(value, light, c) = ToByte(Contrasted(Brightened(saturated), contrast_strength));

    // Twice the usual luma, so that grey keeps half levels.
    const auto channel = [this](int c) { return cast<uint32_t>(input(x, y, c)); };
    // The weights add up to 65536, and shifting by 15 instead of 16 doubles the result: white
    // gives 510. A red of 1 gives 1, half a level, which a plain luma would lose.
    luminance(x, y) = cast<uint16_t>((19595 * channel(0) + 38470 * channel(1) + 7471 * channel(2) + 16384) >> 15);
    // The luminance is at most 510, so the mask changes nothing, but it bounds the index. Channels
    // 1 and 2 share a table.
    bcs(x, y, c) = bcs_lut(input(x, y, c), luminance(x, y) & 511, min(c, 1));

    input.dim(2).set_bounds(0, 3);
    bcs.dim(2).set_bounds(0, 3);

    bcs.reorder(c, x, y).bound(c, 0, 3).unroll(c).unroll(x, 4, TailStrategy::GuardWithIf).parallel(y);
    // The last vector is shifted back to end with the row. An output narrower than 16 columns
    // therefore reads source columns to its left.
    luminance.compute_at(bcs, y).vectorize(x, 16);
    bcs_lut.compute_root().bound(value, 0, 256).vectorize(value, 8).parallel(light);
  }

 private:
  // 1 leaves the colour, 0 gives grey. More contrast takes some colour back.
  Expr SaturationFactor(const Expr& contrast_strength) {
    // The contrast terms cancel at both ends: a saturation of -1 stays -1, and 1 stays 1, whatever
    // the contrast.
    const Expr wanted =
        (1.0f + select(saturation < 0, -0.2f, 0.2f) * contrast_strength) * saturation - 0.2f * contrast_strength;
    const Expr exponent = select(wanted > 0, 0.5f * wanted * select(c == 0, red_saturation_scale, 1.0f), wanted);
    // Maps an exponent of -1 to 0 and 0 to 1, as 0.3679 is 1/e. A saturation of 0.7 without
    // contrast gives (e^0.35 - 0.3679) / 0.6321 = 1.663.
    return (ExpBySteps(exponent) - 0.367879719f) / 0.632120252f;
  }

  Expr Brightened(const Expr& level) {
    // Small settings act gently, and the ends stay: 0.5 becomes 0.3125, 1 stays 1.
    const Expr amount = 0.25f * brightness + 0.75f * brightness * abs(brightness);
    const Expr scaled = level * select(amount > 0, 1.0f, 1.0f + 0.05f * amount);
    const Expr darkness = 1.0f - min(scaled, 1.0f);
    const Expr curve = 1.0f - PowBySteps(darkness, select(amount > 0, 3.0f, 0.333333343f));
    return (1.0f - abs(amount)) * scaled + abs(amount) * curve;
  }

  // An S-curve around mid-grey.
  Expr Contrasted(const Expr& level, const Expr& strength) {
    // Zero at distance 0, since 1 / 1.2 is 0.8333, so the two halves meet at mid-grey.
    const auto curve = [](const Expr& distance) { return 0.833333313f - 1.0f / (distance + 1.2f); };
    const Expr steepness = ExpBySteps(3.0f * strength, strength * 4.32808495f);
    // For a steepness of 1 or more, black and white stay where they are. Below 1 the curve falls
    // short of both, which flattens the picture.
    const Expr normaliser = 1.0f / curve(0.5f * max(steepness, 1.0f));
    const Expr offset = steepness * (level - 0.5f);
    const Expr curved = normaliser * (select(offset < 0, -1.0f, 1.0f) * curve(abs(offset))) * 0.5f + 0.5f;
    // At contrast 1 the strength is 0.8. Level 64 / 255 curves to 0.076, and with a fifth of the
    // original 0.251 it becomes 0.111, or 28.
    const Expr weight = min(abs(strength), 1.0f);
    return (1.0f - weight) * level + weight * curved;
  }
};
HALIDE_REGISTER_GENERATOR(SimpleBcsFilter, simple_bcs_filter)
