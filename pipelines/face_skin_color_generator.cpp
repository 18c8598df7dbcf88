#include "pipelines/skin_color.h"

// Measures the colour of a face's skin inside a box, whose edges don't count: the mean red, green and blue, whether a
// tenth of the box is skin at all (1 or 0), and then the mean and the standard deviation of hue, saturation and value.
class FaceSkinColor : public Generator<FaceSkinColor> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Input<int> x1{"x1"}, x2{"x2"}, y1{"y1"}, y2{"y2"};
  Output<Buffer<float>> result{"result", 1};

  void generate() {
    const float byte = 0.003921568859f;  // 1 / 255
    const Expr width = x2 - x1 - 1, height = y2 - y1 - 1;
    column = RDom(x1 + 1, width), row = RDom(y1 + 1, height), pixel = RDom(x1 + 1, width, y1 + 1, height);

    const Expr red = cast<int>(input(x, y, 0)), green = cast<int>(input(x, y, 1)), blue = cast<int>(input(x, y, 2));
    const SkinColor color(red, green, blue);
    Func is_skin_color("is_skin_color");
    is_skin_color(x, y) = cast<uint8_t>(color.IsLikely() && (color.cb_minus_cr <= -4.0f || color.luma >= 64));
    const Expr is_skin = is_skin_color(x, y) != 0;

    const PerceptualHsv perceptual(red * byte, green * byte, blue * byte, (green - blue) * byte, (blue - red) * byte,
                                   (red - green) * byte);
    Func hsv("hsv");
    hsv(x, y, c) = select(is_skin, mux(c, {perceptual.hue, perceptual.saturation, perceptual.value}), 0.0f);

    // Of red, green, blue, and of the pixels themselves.
    const Func color_sum = SumByColumns(select(is_skin, select(c < 3, input(x, y, min(c, 2)), 1), 0), 4);
    const Expr skin_pixels = cast<float>(color_sum(3)), divisor = max(skin_pixels, 1.0f);
    has_few_pixels = color_sum(3) <= 1 << 20;

    Func mean("mean"), deviation("deviation");
    mean(c) = Sum(hsv(x, y, c)) / divisor;
    const Expr difference = hsv(x, y, c) - mean(c);
    deviation(c) = sqrt(Sum(select(is_skin, difference * difference, 0.0f)) / divisor);

    const Var w("w");
    const Expr is_enough = select(skin_pixels / cast<float>(width * height) < 0.1f, 0.0f, 1.0f);
    const auto mean_color = [&](int c) { return cast<float>(color_sum(c)) / divisor * byte; };
    result(w) = mux(w, {mean_color(0), mean_color(1), mean_color(2), is_enough, mean(0), deviation(0), mean(1),
                        deviation(1), mean(2), deviation(2)});

    Func(result).bound(w, 0, 10).unroll(w);
    is_skin_color.compute_root().parallel(y);
    is_skin_color.specialize(width >= 16).vectorize(x, 16, TailStrategy::GuardWithIf);
    is_skin_color.vectorize(x, 4);  // asks for 4 columns
    mean.compute_root();
    deviation.compute_root();
  }

 private:
  // The sum of a value over the box, for each c: columns first, which go at once and always add up to the same. An int
  // holds those of whole numbers.
  Func SumByColumns(const Expr& value, int channels) {
    const Var strip("strip");
    Func element, in_column, sum;
    element(x, y, c) = cast(value.type().is_float() ? Float(64) : Int(32), value);
    in_column(x, c) += element(x, row, c);
    sum(c) += cast<double>(in_column(column, c));
    in_column.compute_root().bound(c, 0, channels);
    in_column.update()
        .split(x, strip, x, 256, TailStrategy::GuardWithIf)
        .reorder(c, x, row, strip)
        .unroll(c)
        .vectorize(x, 8, TailStrategy::GuardWithIf)
        .parallel(strip);
    sum.compute_root();
    return sum;
  }

  // Faces have always been summed pixel by pixel, and what is stored of them relies on it. Above a million pixels
  // floats lose too much that way.
  Expr Sum(const Expr& value) {
    Func element, pixel_by_pixel;
    element(x, y, c) = value;
    pixel_by_pixel(c) += element(pixel.x, pixel.y, c);
    pixel_by_pixel.compute_root().bound(c, 0, 3);
    pixel_by_pixel.update().reorder(c, pixel.x, pixel.y).unroll(c);
    element.compute_at(pixel_by_pixel, pixel.y)
        .bound(c, 0, 3)
        .reorder(c, x, y)
        .unroll(c)
        .vectorize(x, 8, TailStrategy::GuardWithIf);
    return select(has_few_pixels, pixel_by_pixel(c), cast<float>(SumByColumns(value, 3)(c)));
  }

  RDom column, row, pixel;
  Expr has_few_pixels;
};
HALIDE_REGISTER_GENERATOR(FaceSkinColor, face_skin_color)
