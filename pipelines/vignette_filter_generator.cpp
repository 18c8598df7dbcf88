/*
 * Builds the Halide pipeline behind the vignette_filter call. A mask computed from the pixel's
 * place picks a column of a gamma table, the adjusted channels turn into luma and two chroma sums,
 * an S-curve whose row also follows the mask bends these, and they return to RGB. Mask and Gamma
 * only build expressions. The two tables are filled before the rows of a call, and each output row
 * computes its own strip of mask and adjusted pixels.
 */
#include "pipelines/definition.h"

// Brightens or darkens a circle and its surroundings, each by a gamma of its own. A brightened circle also gains
// contrast and colour, through an S-curve on luma and chroma. All curves stand in tables that are filled for each call.
class VignetteFilter : public Generator<VignetteFilter> {
 public:
  // The generated function takes its arguments in the order of these declarations, so moving one
  // changes the call for its users.
  Input<Buffer<uint8_t>> input{"input", 3};
  Input<float> center_brightness{"center_brightness"};
  Input<float> center_x{"center_x"};
  Input<float> center_y{"center_y"};
  Input<float> diameter{"diameter"};
  Input<float> vignette_value{"vignette_value"};
  Output<Buffer<uint8_t>> vignette{"vignette", 3};

  void generate() {
    const Expr brightness = clamp(ZeroIfNan(center_brightness), -1.0f, 1.0f);

    // The mask is 255 in the circle and 0 far from it.
    const Var level("level"), mask("mask");
    Func vignette_gamma_lut("vignette_gamma_lut"), vignette_mask("vignette_mask"), adjusted("brightness_adjusted");
    vignette_gamma_lut(level, mask) = Gamma(level, mask, brightness);
    vignette_mask(x, y) = Mask();
    adjusted(x, y, c) = vignette_gamma_lut(input(x, y, c), vignette_mask(x, y));

    // The S-curves get steeper from row to row. Row 0 is straight.
    const Var row("row");
    Func curves("contrast_scurve");
    const Expr exponent = 1.0f + row * (1.0f / 255), t = (256 * level) * 3.0518044e-5f;
    // Level 128 gives a t of about 1 and hence about a half, so the two halves meet there whatever
    // the exponent.
    curves(level, row) =
        select(level < 128, 0.5f * PowBySteps(t, exponent), 1.0f - 0.5f * PowBySteps(2.0f - t, exponent));
    const Expr last_row = cast<int>(89.76f * max(0.93f * brightness, 0.0f) + 0.5f);
    const Expr weighted = last_row * vignette_mask(x, y) + 128;
    // Divides by 255 with rounding, so a full mask reaches last_row: with 83 and 255, weighted is
    // 21293 and the row 83. The promise also bounds how many rows of curves get filled.
    const Expr curve = unsafe_promise_clamped((weighted + (weighted >> 8)) >> 8, 0, last_row);

    // Bytes spread to 16 bits, 255 to 65535. The luma weights add up to 65535, so the largest sum
    // plus 32768 is 4294868993 and fits in 32 bits.
    const auto channel = [&](int c) { return cast<uint32_t>(adjusted(x, y, c)) * 257; };
    const Expr r = channel(0), g = channel(1), b = channel(2);
    // Sums out of 2^32 as levels out of 255.
    const auto level_of = [](const Expr& sum, int middle) {
      const Expr shifted = sum + middle;
      return cast<uint8_t>((shifted + (shifted >> 24)) >> 24);
    };
    const auto chroma = [&](const Expr& sum) {
      // The middle is 32768 * 65535, which lifts negative chroma sums above 0 once the unsigned
      // arithmetic has wrapped round.
      const Expr at = level_of(sum, 2147450880);
      return (256 * cast<int>(at)) * 5.081254e-6f + 0.667f * curves(at, curve);
    };
    const Expr luma = curves(level_of(19595 * r + 38469 * g + 7471 * b, 32768), curve);
    const Expr cb = chroma(32768 * b - 11075 * r - 21692 * g), cr = chroma(32768 * r - 27459 * g - 5308 * b);
    vignette(x, y, c) = mux(
        c, {ToByte(luma + 0.000927f * cb + 1.402f * cr - 0.70146346f),
            ToByte(luma - 0.344f * cb - 0.714f * cr + 0.529f), ToByte(luma + 1.772f * cb + 0.00099f * cr - 0.886495f)});

    curves.compute_root().bound(level, 0, 256).vectorize(level, 8);
    vignette_gamma_lut.compute_root().bound(level, 0, 256).bound(mask, 0, 256).vectorize(level, 8).parallel(mask);
    vignette.bound(c, 0, 3).reorder(c, x, y).unroll(c).vectorize(x, 8, TailStrategy::GuardWithIf).parallel(y);
    vignette_mask.compute_at(vignette, y).vectorize(x, 8, TailStrategy::GuardWithIf);
    adjusted.compute_at(vignette, y).reorder(c, x, y).bound(c, 0, 3).unroll(c).unroll(x, 4, TailStrategy::GuardWithIf);
  }

 private:
  Expr Gamma(const Expr& level, const Expr& mask, const Expr& brightness) {
    const Expr edge_value = clamp(ZeroIfNan(vignette_value), -1.0f, 1.0f);
    // The two negative branches meet at -0.75 with -23.25. A value of -1 gives -93 and an exponent
    // of about 13, and 1 gives 1/16.
    const Expr edge_strength =
        select(edge_value >= 0, 100.0f * edge_value, edge_value > -0.75f, -93.0f * (abs(edge_value) * 0.33333334f),
               -93.0f * (3.0f * abs(edge_value) - 2.0f));
    const Expr edge_exponent = ExpBySteps((edge_strength * 2.7725887f) * -0.01f);
    const Expr center_exponent = ExpBySteps((brightness * 0.6931472f) * -0.93f);

    const Expr center = mask / 255.0f, edge = 1.0f - center;
    const Expr exponent = (1.0f + (mask * (center_exponent - 1.0f)) * (1.0f / 255)) * (center + edge * edge_exponent);
    // Strong curves keep off pure black and white.
    const Expr lowest =
        (mask * (0.01f * abs(1.0f - center_exponent))) * (1.0f / 255) + edge * (0.01f * abs(1.0f - edge_exponent));
    const Expr value = clamp(level * (1.0f / 255), lowest, 1.0f - lowest);
    return cast<uint8_t>(PowBySteps(value, exponent) * 255.0f + 0.5f);
  }

  Expr Mask() {
    const Expr width = input.dim(0).extent(), height = input.dim(1).extent();
    // The squares need 64 bits, because a side of 50000 already gives 2500000000, beyond a 32-bit
    // int.
    const Expr diagonal = sqrt(cast<float>(cast<int64_t>(width) * width + cast<int64_t>(height) * height));
    // The lower bound keeps the divisions by size away from zero.
    const Expr size = clamp(diameter, 0.0001f, 1.0f);
    const Expr softness = (ExpBySteps(5.0f * clamp(diameter, 0.0f, 1.0f) - 3.0f) + 1.25f) / (size * 1.4142135f);
    const Expr to_radius = 2.0f / (diagonal * size);
    const Expr dx = x - width * clamp(center_x, 0.0f, 1.0f), dy = y - height * clamp(center_y, 0.0f, 1.0f);
    const Expr distance = sqrt(dx * dx + dy * dy);
    // This is 1 up to the radius and falls to 0 at softness + 1 radii. With diameter 0.5 the
    // radius is a quarter of the diagonal and softness about 2.63.
    const Expr inside = clamp((to_radius / softness) * ((softness + 1.0f) / to_radius - distance), 0.0f, 1.0f);
    const Expr smooth = inside * inside * (3.0f - 2.0f * inside);
    return cast<uint8_t>(smooth * smooth * 255.0f + 0.5f);
  }
};
HALIDE_REGISTER_GENERATOR(VignetteFilter, vignette_filter)
