#include "pipelines/definition.h"

// Takes the colour out of teeth, the more the higher the mask, and makes them a little brighter. Pixels where the mask
// is 0 stay as they are.
class ApplyTeethWhitening : public Generator<ApplyTeethWhitening> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Input<Buffer<uint8_t>> mask{"mask", 2};
  Input<float> strength{"strength", 1, 0, 1};
  Output<Buffer<uint8_t>> output{"output", 3};

  void generate() {
    Func rgb("rgb"), most("most");
    rgb(x, y, c) = Whiten();

    // Most rows have no teeth, and nothing is computed for them.
    const RDom column(0, input.width());
    most(y) = cast<uint8_t>(0);
    most(y) = max(most(y), mask(column, y));
    const Expr weight = select(mask(x, y) == 0, 0, cast<uint8_t>(clamp(strength, 0.0f, 1.0f) * 255.0f));
    output(x, y, c) = select(most(y) == 0, input(x, y, c), Blend(input(x, y, c), rgb(x, y, c), weight));

    Func(output).bound(c, 0, 3);
    output.reorder(x, c, y).parallel(y);
    VectorizeRows(output, 4, 16);
    most.compute_at(output, y).update().atomic().vectorize(column, 16, TailStrategy::GuardWithIf);
    rgb.compute_at(output, y).bound(c, 0, 3).reorder(c, x, y).unroll(c).vectorize(x, 8, TailStrategy::GuardWithIf);
  }

 private:
  Expr Whiten() {
    const Expr red = cast<int>(input(x, y, 0)), green = cast<int>(input(x, y, 1)), blue = cast<int>(input(x, y, 2));
    const Expr largest = max(red, green, blue), chroma = largest - min(red, green, blue);
    const Expr is_red = largest == red, is_green = largest == green;
    const Expr difference = select(is_red, green - blue, is_green, blue - red, red - green);
    const Expr start = select(is_red, 0.0f, is_green, 2.0f, 4.0f);
    const Expr sixths = select(chroma == 0, 0.0f, cast<float>(difference) / cast<float>(chroma) + start);
    const Expr hue = sixths * 0.33333334f + select(sixths < 0.0f, 2.0f, 0.0f);
    const Expr saturation = select(chroma == 0, 0.0f, cast<float>(chroma) / cast<float>(largest));

    const Expr less_saturation = (mask(x, y) * -0.003921569f + 1.0f) * saturation;
    const Expr more_value = min(largest * 0.004f, 1.0f);

    // Back from hue: how much of the saturation each channel is spared.
    const Expr p = hue * 2.9999998f;  // in sixths again, from 0 up to 6
    const auto below = [&](float limit) { return hue < limit; };
    const Expr red_share = select(below(0.33333334f), 1.0f, below(0.6666667f), 2.0f - p, below(1.3333334f), 0.0f,
                                  below(1.6666667f), p - 4.0f, 1.0f);
    const Expr green_share = select(below(0.33333334f), p, below(1.0000001f), 1.0f, below(1.3333334f), 4.0f - p, 0.0f);
    const Expr blue_share =
        select(below(0.6666667f), 0.0f, below(1.0000001f), p - 2.0f, below(1.6666667f), 1.0f, 6.0f - p);
    const Expr share = mux(c, {red_share, green_share, blue_share});
    return cast<uint8_t>(more_value * (less_saturation * (share - 1.0f) + 1.0f) * 255.0f + 0.5f);
  }
};
HALIDE_REGISTER_GENERATOR(ApplyTeethWhitening, apply_teeth_whitening)
