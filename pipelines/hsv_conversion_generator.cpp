#include "pipelines/definition.h"

// Splits an RGB image into hue (32768 is 180 degrees, red 0, green above it), saturation and value (65535 is 1). Dark
// colours count as less saturated than they are by the numbers.
class HsvConversion : public Generator<HsvConversion> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Output<Func> hsv_result{"hsv_result", {Int(16), UInt(16), UInt(16)}, 2};

  void generate() {
    const float byte = 0.003921568859f, tiny = 1e-6f;  // 1 / 255
    const Expr red = cast<int>(input(x, y, 0)), green = cast<int>(input(x, y, 1)), blue = cast<int>(input(x, y, 2));
    const Expr largest = max(red, green, blue), smallest = min(red, green, blue);
    const Expr value = largest * byte;
    const Expr chroma = max(value - smallest * byte, tiny);

    // In units of 180 degrees. Of equal channels red comes first, then green.
    const Expr is_red = red == largest, is_green = green == largest;
    const Expr difference = select(is_red, green - blue, is_green, blue - red, red - green);
    const Expr start = select(is_red, 0.0f, is_green, 0.6666667f, 1.3333334f);
    const Expr turned = difference * byte * (1.0f / (chroma * 3.0f)) + start;
    const Expr hue = turned - select(turned >= 1.0f, 2.0f, 0.0f);

    const Expr brightness = min(value + value, 1.0f);
    const Expr saturation = chroma / max(value, tiny) * brightness + chroma * (1.0f - brightness);

    hsv_result(x, y) = Tuple(cast<int16_t>(cast<int>(hue * 32768.0f)), cast<uint16_t>(cast<int>(saturation * 65535.0f)),
                             cast<uint16_t>(257 * largest));

    // 12 megapixels: 9 ms, 1.7 ms on 8 cores.
    Func(hsv_result).parallel(y);
    VectorizeRows(hsv_result, 4, 8);
  }
};
HALIDE_REGISTER_GENERATOR(HsvConversion, hsv_conversion)
