#include "pipelines/face_geometry.h"

// The ellipse around a mouth: the angle of its longer axis in degrees, from the x axis towards the y axis, the column
// and row of its middle, and half the longer and half the shorter axis.
class MouthEllipseGenerator : public Generator<MouthEllipseGenerator> {
 public:
  MouthEllipse mouth;
  Output<Buffer<float>> mouth_ellipse{"mouth_ellipse", 1};

  void generate() {
    mouth.Fit();
    const Expr tilt = asin(mouth.sine) * -57.29578f;
    const Expr angle = select(mouth.along < mouth.across, tilt + 90.0f, tilt);
    mouth_ellipse(x) =
        mux(x, {angle, mouth.center_x, mouth.center_y, max(mouth.along, mouth.across), min(mouth.along, mouth.across)});
    mouth_ellipse.dim(0).set_estimate(0, 5);
  }
};
HALIDE_REGISTER_GENERATOR(MouthEllipseGenerator, mouth_ellipse_generator)
