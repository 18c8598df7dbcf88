#include "pipelines/definition.h"

// A soft weight for the pixels of an ellipse: 1 in the middle, falling to 0.011 at the ends of the first axis and to
// 0.0022 at those of the second. Outside it is -1.
class MouthGradientMask : public Generator<MouthGradientMask> {
 public:
  Input<float> angle_degrees{"angle_degrees"};  // of the first axis, from the x axis towards the y axis
  Input<float> center_x{"center_x"}, center_y{"center_y"};
  Input<float> radius_x{"radius_x"}, radius_y{"radius_y"};
  Output<Buffer<float>> gradient_mask{"gradient_mask", 2};

  void generate() {
    const Expr dx = cast<float>(x) - center_x, dy = cast<float>(y) - center_y;
    const Expr cosine = cos(angle_degrees * 0.017453292f), sine = sin(angle_degrees * 0.017453292f);
    const Expr along = dy * sine + cosine * dx, across = dy * cosine - sine * dx;
    const Expr rx2 = radius_x * radius_x, ry2 = radius_y * radius_y;
    const Expr is_inside = rx2 * ry2 >= ry2 * (along * along) + rx2 * (across * across);

    // A Gaussian with deviations of 1/3 and 2/7 of the radii, its exponent as a polynomial of dx and dy.
    const Expr variance_x = radius_x * (radius_x * 0.33333334f), variance_y = radius_y * (radius_y * 0.2857143f);
    const Expr twice_x = variance_x * 0.6666667f, twice_y = variance_y * 0.5714286f;
    const Expr sine_of_double = sin(angle_degrees * 0.034906585f);
    const Expr xx = cosine * cosine / twice_x + sine * sine / twice_y;
    const Expr yy = cosine * cosine / twice_y + sine * sine / twice_x;
    const Expr half_xy = sine_of_double / (variance_x * 1.3333334f) + sine_of_double / (variance_y * -1.1428572f);
    const Expr exponent = dy * dy * yy + (dx * dx * xx + dx * (half_xy + half_xy) * dy);
    gradient_mask(x, y) = select(is_inside, 1.0f / ExpBySteps(exponent), -1.0f);

    gradient_mask.parallel(y);
    VectorizeRows(gradient_mask, 4, 8);
  }
};
HALIDE_REGISTER_GENERATOR(MouthGradientMask, mouth_gradient_mask)
