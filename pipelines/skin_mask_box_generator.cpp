#include "pipelines/face_geometry.h"

// The first and last column and the first and last row that the skin mask of a face can reach in an image of the given
// size.
class SkinMaskBox : public Generator<SkinMaskBox> {
 public:
  Input<int> input_width{"input_width"}, input_height{"input_height"};
  FaceEllipse face;
  Output<Buffer<int16_t>> bounding_box{"bounding_box", 1};

  void generate() {
    face.Fit(input_width, input_height);
    const Expr half_height = face.radius + face.radius, half_width = face.radius * 1.5f;  // along the eyes
    const Expr focus = sqrt(half_height * half_height - half_width * half_width);
    const auto reach = [&](const Expr& tilt) {
      return ceil(sqrt(half_height * half_height - tilt * focus * (tilt * focus)));
    };
    const Expr reach_x = reach(face.cosine), reach_y = reach(face.sine);

    const Var index("index");
    bounding_box(index) = mux(
        index,
        {BoxEdge(face.center_x - reach_x - 1.0f, input_width), BoxEdge(face.center_x + reach_x + 1.0f, input_width),
         BoxEdge(face.center_y - reach_y - 1.0f, input_height), BoxEdge(face.center_y + reach_y + 1.0f, input_height)});
    bounding_box.dim(0).set_estimate(0, 4);
  }
};
HALIDE_REGISTER_GENERATOR(SkinMaskBox, skin_mask_box)
