#include "pipelines/face_geometry.h"

// The box around a mouth's ellipse, with a pixel of margin: the last column, the first, the last row and the first.
class MouthMaskBoundingBox : public Generator<MouthMaskBoundingBox> {
 public:
  MouthEllipse mouth;
  Output<Buffer<int16_t>> bounding_box{"bounding_box", 1};

  void generate() {
    mouth.Fit();
    const auto reach = [](const Expr& a, const Expr& b) { return ceil(sqrt(a * a + b * b)); };
    const Expr reach_x = reach(mouth.sine * mouth.across, mouth.cosine * mouth.along);
    const Expr reach_y = reach(mouth.cosine * mouth.across, mouth.sine * mouth.along);
    bounding_box(x) = mux(x, {BoxEdge(mouth.center_x + reach_x + 1.0f, mouth.input_width),
                              BoxEdge(mouth.center_x - reach_x - 1.0f, mouth.input_width),
                              BoxEdge(mouth.center_y + reach_y + 1.0f, mouth.input_height),
                              BoxEdge(mouth.center_y - reach_y - 1.0f, mouth.input_height)});
    bounding_box.dim(0).set_estimate(0, 4);
  }
};
HALIDE_REGISTER_GENERATOR(MouthMaskBoundingBox, mouth_mask_bounding_box)
