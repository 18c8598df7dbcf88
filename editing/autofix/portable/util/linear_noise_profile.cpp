/*
 * Estimates the noise of an image at points of a regular grid. Around each point PatchNoise fits a
 * plane to every channel, giving near and similarly coloured pixels more weight, and takes what
 * the plane doesn't explain as noise. Points that are clipped or too smooth are dropped; the
 * others become features of the profile and are sorted by luminance into dark, midtone and bright.
 * A low percentile of each class gives its level, and the least of these is the level of the
 * image.
 */
#include "editing/autofix/portable/util/linear_noise_profile.h"

#include <Eigen/Eigenvalues>
#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <vector>

#include "base/math/trunc_to_int.h"

namespace brisel_editing_autofix {
namespace {

using brisel_editing_signals::LinearNoiseFeature;
using brisel_editing_signals::LinearNoiseProfile;
using brisel_editing_signals::RgbColor;
using brisel_mobile_tamm::base::TruncToInt;

// Compared with weights before they are rescaled. With sigmas of 3 and 10 the centre weighs about
// 0.0053, so a neighbour drops out when its distances in space and colour, in sigmas, combine to
// more than about 2.8.
constexpr float kLeastWeight = 0.0001f;
constexpr float kLeastNoise = 0.02f;  // below it a patch is clipped or was smoothed away
constexpr float kSqrtTwoPi = 2.5066283f;
// The largest float, so that a class without a level never wins the minimum over a class that has
// one.
constexpr float kNoLevel = std::numeric_limits<float>::max();

using Rows = Eigen::Matrix<double, Eigen::Dynamic, 3, Eigen::RowMajor>;

Eigen::Vector3f ReadPixel(const buffer_t& image, int x, int y) {
  const uint8_t* pixel = image.host + x * ptrdiff_t{image.stride[0]} + y * ptrdiff_t{image.stride[1]};
  const ptrdiff_t channel = image.stride[2];
  return Eigen::Vector3f(pixel[0], pixel[channel], pixel[2 * channel]);
}

float Luminance(const Eigen::Vector3f& color) {
  return 0.212656f * color[0] + 0.715158f * color[1] + 0.0721856f * color[2];
}

void SetColor(const Eigen::Vector3f& color, RgbColor* out) {
  out->set_red(color[0]);
  out->set_green(color[1]);
  out->set_blue(color[2]);
}

// Where the sample points lie: from the first to the end, without it, in equal steps both ways.
struct Grid {
  int x0, y0, x1, y1, step;
};

// Centres the grid and keeps half a window free around it, so that patches never read outside the
// image. For 100 x 100 pixels, a window of 11 and 100 samples, the room is 88, the step 87 / 9 =
// 9, and the points run from 9 to 90. Returns false when the image is too small.
bool MakeGrid(int width, int height, int window, int samples, Grid* grid) {
  const int room_x = width - 1 - window, room_y = height - 1 - window;
  if (room_x < 1 || room_y < 1) return false;
  const float ratio = static_cast<float>(room_x) / room_y;
  const float columns_wanted = std::sqrt(samples / ratio);
  const int columns = std::max(TruncToInt(columns_wanted), 1);
  const int rows = std::max(TruncToInt(columns_wanted * ratio), 1);
  // A single column or row fits with any step.
  int step = std::max(room_x, room_y);
  // More columns than there is room for make the step 0. The return below refuses that, as the
  // caller's loops would not end.
  if (columns > 1) step = std::min(step, (room_x - 1) / (columns - 1));
  if (rows > 1) step = std::min(step, (room_y - 1) / (rows - 1));
  grid->step = step;
  grid->x0 = (width - (1 + step * (columns - 1))) / 2;
  grid->y0 = (height - (1 + step * (rows - 1))) / 2;
  grid->x1 = width - grid->x0;
  grid->y1 = height - grid->y0;
  const int margin = window / 2;
  return step > 0 && grid->x0 >= margin && grid->y0 >= margin && grid->x1 < width - margin &&
         grid->y1 < height - margin;
}

// Fits the targets by linear combinations of the design's columns, so that the sum of squared residuals, each times its
// row's weight, is least, and returns the residuals. Columns that depend on each other do no harm: the normal equations
// are solved through their pseudo-inverse.
Rows PseudoInverse(const Rows& design, const Rows& targets, const Eigen::VectorXd& weights) {
  const Eigen::Matrix3Xd weighted = design.transpose() * weights.asDiagonal();
  const Eigen::SelfAdjointEigenSolver<Eigen::Matrix3d> normal(weighted * design);
  // Directions that the pixels don't determine have eigenvalues near 0 and are left out. If the
  // centre is the only pixel used, dx and dy are 0 throughout and just the constant term is
  // fitted.
  const Eigen::Vector3d inverses =
      normal.eigenvalues().unaryExpr([](double value) { return value > 1e-6 ? 1 / value : 0; });
  const Eigen::Matrix3d inverse = normal.eigenvectors() * inverses.asDiagonal() * normal.eigenvectors().transpose();
  const Eigen::Matrix3d coefficients = inverse * (weighted * targets);
  return targets - design * coefficients;
}

// Keeps a reference to the image, which must outlive it. The spatial weights are computed once, in
// the row order in which the call operator reads them back.
class PatchNoise {
 public:
  PatchNoise(const buffer_t& image, int window, float sigma_spatial, float sigma_range)
      : image_(image), radius_(window / 2), sigma_range_(sigma_range) {
    // Matters only for the comparison with kLeastWeight, since the weights that pass are later
    // divided by the largest.
    const float scale = 1 / (sigma_spatial * kSqrtTwoPi) * (1 / (sigma_range * kSqrtTwoPi));
    for (int dy = -radius_; dy <= radius_; ++dy) {
      for (int dx = -radius_; dx <= radius_; ++dx) {
        const float distance = std::sqrt(static_cast<float>(dy * dy + dx * dx)) / sigma_spatial;
        spatial_weights_.push_back(scale * std::exp(-0.5f * distance * distance));
      }
    }
  }

  // The noise of each channel around that pixel.
  Eigen::Vector3f operator()(int x, int y) const {
    const Eigen::Vector3f center = ReadPixel(image_, x, y);
    const int neighbours = static_cast<int>(spatial_weights_.size());
    Rows design(neighbours, 3), targets(neighbours, 3);
    Eigen::VectorXd weights(neighbours);
    int rows = 0;
    auto spatial_weight = spatial_weights_.begin();
    for (int dy = -radius_; dy <= radius_; ++dy) {
      for (int dx = -radius_; dx <= radius_; ++dx) {
        const Eigen::Vector3f color = ReadPixel(image_, x + dx, y + dy);
        const float difference = (color - center).norm() / sigma_range_;
        // The iterator moves on before the test below, so that skipped neighbours don't shift the
        // weights of the rest.
        const float weight = *spatial_weight++ * std::exp(-0.5f * difference * difference);
        if (!(weight > kLeastWeight)) continue;
        // Counted from the patch's centre: the same fit as with the image's own coordinates, without their rounding.
        design.row(rows) << 1, dx, dy;
        targets.row(rows) = color.cast<double>();
        weights[rows++] = weight;
      }
    }
    // With very wide sigmas even the centre's weight is too small. Zero noise then makes the
    // caller drop the point.
    if (rows == 0) return Eigen::Vector3f::Zero();
    weights.conservativeResize(rows);
    weights /= weights.maxCoeff();
    // The residuals are multiplied by their weights once more, so pixels that hardly shaped the
    // fit hardly count as noise either. The root mean square of each column follows.
    const Rows noise = weights.asDiagonal() * PseudoInverse(design.topRows(rows), targets.topRows(rows), weights);
    return (noise.colwise().norm() / std::sqrt(rows)).transpose().cast<float>();
  }

 private:
  const buffer_t& image_;
  const int radius_;
  const float sigma_range_;
  std::vector<float> spatial_weights_;
};

// Splits 0 to 255 into nearly equal thirds; a luminance on a limit goes to the outer class.
LinearNoiseFeature::IntensityClass ClassOf(float luminance) {
  if (luminance <= 84.9915f) return LinearNoiseFeature::INTENSITY_CLASS_DARK;
  if (luminance >= 170.0085f) return LinearNoiseFeature::INTENSITY_CLASS_BRIGHT;
  return LinearNoiseFeature::INTENSITY_CLASS_MIDTONE;
}

// The 10th percentile, when there are enough values to tell it.
float NoiseLevel(std::vector<float>* values) {
  if (values->size() < 10) return kNoLevel;
  std::sort(values->begin(), values->end());
  // For 25 values the position is 2.5, halfway between the third and fourth smallest. From 10
  // values on, below + 1 is a valid index.
  const float position = values->size() * 0.1f;
  const int below = TruncToInt(position);
  const float first = (*values)[below], second = (*values)[below + 1];
  return first + (second - first) * (position - below);
}

}  // namespace

// Returns false for bad arguments or an image too small for the grid. True doesn't promise
// features: if all points are dropped, the noise level is -1.
bool ComputeLinearNoiseProfile(const buffer_t& image, int window, int samples, float sigma_spatial, float sigma_range,
                               LinearNoiseProfile* profile) {
  const int width = image.extent[0], height = image.extent[1];
  if (width <= 0 || height <= 0 || image.extent[2] != 3) return false;
  profile->Clear();
  Grid grid;
  // The window must be odd to have a centre pixel. The negated comparisons also refuse sigmas that
  // are not numbers.
  if (window % 2 != 1 || samples <= 0 || !(sigma_spatial > 0) || !(sigma_range > 0) ||
      !MakeGrid(width, height, window, samples, &grid)) {
    return false;
  }

  const PatchNoise patch_noise(image, window, sigma_spatial, sigma_range);
  std::array<std::vector<float>, 3> noise_by_class;
  for (int y = grid.y0; y < grid.y1; y += grid.step) {
    for (int x = grid.x0; x < grid.x1; x += grid.step) {
      const Eigen::Vector3f color = ReadPixel(image, x, y);
      const Eigen::Vector3f noise = patch_noise(x, y);
      const float luminance = Luminance(color);
      // With a sigma_range of 10, luminances of 5 or less and 250 or more count as clipped.
      const bool clipped = !(luminance > sigma_range / 2 && luminance < 255 - sigma_range / 2);
      // One channel below the least noise is enough to drop the point.
      if (clipped || !(noise.minCoeff() >= kLeastNoise)) continue;

      LinearNoiseFeature* feature = profile->add_feature();
      feature->set_x(static_cast<float>(x) / width);
      feature->set_y(static_cast<float>(y) / height);
      SetColor(color, feature->mutable_color());
      SetColor(noise, feature->mutable_noise());
      feature->set_luma_noise(Luminance(noise));
      feature->set_intensity_class(ClassOf(luminance));
      // Relies on the enum's values being consecutive from dark over midtone to bright, the order
      // in which the levels are read below.
      noise_by_class[feature->intensity_class() - LinearNoiseFeature::INTENSITY_CLASS_DARK].push_back(
          feature->luma_noise());
    }
  }

  profile->set_dark_noise_level(NoiseLevel(&noise_by_class[0]));
  profile->set_midtone_noise_level(NoiseLevel(&noise_by_class[1]));
  profile->set_bright_noise_level(NoiseLevel(&noise_by_class[2]));
  const float least =
      std::min({profile->dark_noise_level(), profile->midtone_noise_level(), profile->bright_noise_level()});
  // The overall level becomes -1 if no class has 10 points, while the fields of the classes keep
  // kNoLevel.
  profile->set_noise_level(least == kNoLevel ? -1 : least);
  return true;
}

// With these values a square image needs at least 22 pixels a side: the room is then 10, just
// enough for 10 columns with a step of 1.
bool ComputeLinearNoiseProfileWithDefaults(const buffer_t& image, LinearNoiseProfile* profile) {
  return ComputeLinearNoiseProfile(image, 11, 100, 3, 10, profile);
}

}  // namespace brisel_editing_autofix
