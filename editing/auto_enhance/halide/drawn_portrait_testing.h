/*
 * Paints a face with simple formulas into an 8-bit image with a plane for each channel, and
 * describes it in the forms that the filters take. The constructor asks Draw for the colour of
 * each pixel and adds noise. FaceParams and RedEyes use the same constants as Draw and convert
 * them with Column and Row, so the marks match the painted features at any size. Change a feature
 * through these constants, or picture and description drift apart.
 */
#pragma once

#include <algorithm>
#include <cmath>

#include "brisel/editing/auto_enhance/protos/redeye_filter_params.pb.h"
#include "editing/auto_enhance/halide/aligned_image_buffer.h"
#include "editing/auto_enhance/halide/face_params.h"
#include "editing/auto_enhance/redeye/drawn_eye_testing.h"

namespace brisel_editing_auto_enhance_halide {

// Pixels of a row are taken to be adjacent, so stride[0] is not used. The reference can be written
// through although the buffer is const, and nothing checks the range.
inline uint8_t& PixelAt(const buffer_t& image, int x, int y, int channel) {
  return image.host[x + y * image.stride[1] + channel * image.stride[2]];
}

// A drawn portrait for tests and benchmarks: someone with uneven skin who smiles before a wall.
class DrawnPortrait {
 public:
  // The face lies around (x, y), from one ear to the other 2 * half_width.
  DrawnPortrait(int width, int height, int x, int y, int half_width, redeye::Color pupil = redeye::kDarkPupil)
      : x_(x), y_(y), half_width_(half_width) {
    pixels_.InitFromDimensions(width, height, 3, 1, 32);
    for (int row = 0; row < height; ++row) {
      for (int column = 0; column < width; ++column) {
        // half_width_ is a float, so these divisions keep their fractions: 250 pixels right of the
        // centre, with a half width of 500, is 0.5.
        const redeye::Color color = Draw((column - x) / half_width_, (row - y) / half_width_, pupil);
        // Noise, the same in every run.
        const uint32_t hash = (column * 0x9E3779B1u ^ row * 0x85EBCA77u) * 0xC2B2AE3Du;
        // The top four bits give 0 to 15, so the noise runs from -8 to 7.
        const int noise = static_cast<int>(hash >> 28) - 8;
        const uint8_t channels[] = {color.red, color.green, color.blue};
        // The same noise goes to all three channels, which changes brightness far more than hue.
        // Clamping keeps a dark value such as 3 - 8 from wrapping around to a bright one.
        for (int c = 0; c < 3; ++c) PixelAt(*buffer(), column, row, c) = std::clamp(channels[c] + noise, 0, 255);
      }
    }
  }

  buffer_t* buffer() { return pixels_.buffer(); }

  // The same place in the face, whatever its size: 1 is half its width.
  int Column(float x) const { return std::lround(x_ + x * half_width_); }
  // y grows downwards: for a centre at 1500 and a half width of 500, -0.2 is row 1400. The result
  // is not limited to the image.
  int Row(float y) const { return std::lround(y_ + y * half_width_); }

  // As a detector would describe it that knows neither age nor sex.
  brisel_editing_core::CompactFaceParams FaceParams() const {
    using Face = brisel_editing_core::CompactFaceParams;
    Face face;
    const auto set = [this](float x, float y, Face::Point* point) {
      point->set_x(Column(x));
      point->set_y(Row(y));
    };
    set(-1, -1, face.mutable_bounding_box()->mutable_top_left());
    set(1, 1.2f, face.mutable_bounding_box()->mutable_bottom_right());
    face.set_image_width(pixels_.buffer()->extent[0]);
    face.set_image_height(pixels_.buffer()->extent[1]);
    face.set_landmark_confidence(1);
    // Left and right are those of the picture: LEFT_EYE has the smaller column.
    const struct {
      Face::LandmarkType type;
      float x, y;
    } landmarks[] = {
        {Face::LEFT_EYE, -kEyeX, kEyeY},
        {Face::RIGHT_EYE, kEyeX, kEyeY},
        {Face::LEFT_MOUTH_CORNER, -kMouthWidth, kMouthY},
        {Face::RIGHT_MOUTH_CORNER, kMouthWidth, kMouthY},
        {Face::UPPER_LIP, 0, kMouthY - kMouthHeight},
        {Face::LOWER_LIP, 0, kMouthY + kMouthHeight},
        {Face::MOUTH_CENTER, 0, kMouthY},
    };
    for (const auto& [type, x, y] : landmarks) {
      auto* landmark = face.add_landmarks();
      landmark->set_type(type);
      set(x, y, landmark->mutable_position());
    }
    return face;
  }

  // As the host would mark its red eyes.
  brisel_editing_auto_enhance::RedeyeFilterInternalParams RedEyes() const {
    const buffer_t& photo = *pixels_.buffer();
    brisel_editing_auto_enhance::RedeyeFilterInternalParams eyes;
    for (const float side : {-kEyeX, kEyeX}) {
      auto* eye = eyes.add_parameters_per_redeye();
      // Fractions of the image, not pixels. In an image 4000 wide with the face at 2000 and a half
      // width of 500, the left eye starts at column 1670, which is 0.4175. Without the cast the
      // integer division would cut this to 0.
      eye->set_x_min(static_cast<float>(Column(side - kEyeWidth)) / photo.extent[0]);
      eye->set_x_max(static_cast<float>(Column(side + kEyeWidth)) / photo.extent[0]);
      // The box is as high as it is wide, though the painted opening of the eye is flatter.
      eye->set_y_min(static_cast<float>(Row(kEyeY - kEyeWidth)) / photo.extent[1]);
      eye->set_y_max(static_cast<float>(Row(kEyeY + kEyeWidth)) / photo.extent[1]);
    }
    return eyes;
  }

  // In units of half the face's width, from its centre. The widths and the height are radii: an
  // eye spans 2 * kEyeWidth.
  static constexpr float kEyeX = 0.42f, kEyeY = -0.2f, kEyeWidth = 0.24f;
  static constexpr float kMouthY = 0.65f, kMouthWidth = 0.42f, kMouthHeight = 0.2f;

 private:
  // Paints from back to front, each layer mixed over the earlier ones by how far its ellipse
  // covers the pixel.
  redeye::Color Draw(float x, float y, redeye::Color pupil) const {
    const auto inside = [&](float center_x, float center_y, float radius_x, float radius_y) {
      // 1 on the rim of the ellipse, less inside. The next line turns it into pixels from the rim,
      // positive inside and exact along the shorter radius: at (0.99, 0) in a face with a half
      // width of 500, that is 5.
      const float from_center = std::hypot((x - center_x) / radius_x, (y - center_y) / radius_y);
      return redeye::Coverage((1 - from_center) * std::min(radius_x, radius_y) * half_width_);
    };
    const auto wave = [](float phase) { return 0.5f + 0.5f * std::sin(phase); };
    const redeye::Color wall = redeye::Mix({120, 135, 150}, {150, 165, 180}, wave(x + y));
    const float head = inside(0, -0.2f, 1.25f, 1.5f), face = inside(0, 0, 1, 1.35f);
    // Brows, eyes and mouth lie within the face, so nothing is left to paint out here.
    if (head == 0 && face == 0) return wall;

    const redeye::Color hair = redeye::Mix({35, 22, 15}, {85, 60, 40}, wave(60 * x + 6 * y));
    const redeye::Color spots = redeye::Mix({222, 172, 140}, {200, 145, 118}, wave(40 * x) * wave(37 * y + 9 * x));
    // Skin darkens towards the edge: not at all in the centre, halfway at x = 1, y = 0.
    const redeye::Color skin = redeye::Mix(spots, {170, 120, 95}, std::min(1.0f, 0.5f * (x * x + 0.5f * y * y)));
    // The high power keeps the wave near 0 except at its peaks (a half becomes 0.004), which
    // leaves thin dark gaps between light teeth.
    const redeye::Color tooth = redeye::Mix({222, 205, 160}, {150, 130, 95}, std::pow(wave(90 * x), 8));

    redeye::Color color = redeye::Mix(wall, hair, head);
    color = redeye::Mix(color, skin, face);
    for (const float side : {-kEyeX, kEyeX}) {
      color = redeye::Mix(color, hair, inside(side, kEyeY - 0.25f, 0.26f, 0.05f));
      const redeye::Color eye =
          redeye::DrawnEye((x - side) / kEyeWidth, (y - kEyeY) / kEyeWidth, pupil, kEyeWidth * half_width_);
      // The eye is drawn in coordinates of its own and then cut to an opening 0.45 times as high
      // as it is wide.
      color = redeye::Mix(color, eye, inside(side, kEyeY, kEyeWidth, 0.45f * kEyeWidth));
    }
    color = redeye::Mix(color, {185, 75, 80}, inside(0, kMouthY, kMouthWidth, kMouthHeight));
    // The teeth fill a smaller ellipse, so a rim of lip stays visible around them.
    return redeye::Mix(color, tooth, inside(0, kMouthY, 0.8f * kMouthWidth, 0.6f * kMouthHeight));
  }

  int x_, y_;
  float half_width_;
  AlignedImageBuffer pixels_;
};

}  // namespace brisel_editing_auto_enhance_halide
