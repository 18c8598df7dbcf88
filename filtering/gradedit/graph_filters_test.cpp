/*
 * Draws small images from formulas, evaluates single filters on them and compares the pixels with
 * values worked out directly in double precision. The fixture wraps each drawing as a source node,
 * connects it to the filter and runs the graph with jobs in sequence. Each test repeats its check
 * with a second radius or tile size, for which the expected pixels stay the same.
 */
#include "filtering/gradedit/graph_filters.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <vector>

#include "filtering/gradedit/graph_run.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph::filters {
namespace {

using base::image::imgproc::ElementType;

class GraphFilters : public testing::Test {
 protected:
  // The double is converted to Element on assignment, so bytes lose their fraction and the formula
  // must stay within 0 to 255.
  template <class Element>
  std::shared_ptr<FilterBase2> Draw(int width, int height, const std::function<double(int x, int y)>& value) {
    const ElementType type = std::is_same_v<Element, float> ? ElementType::kFloat : ElementType::kUint8;
    auto image = std::make_shared<PixelStorage>(width, height, 1, type);
    for (int y = 0; y < height; ++y) {
      for (int x = 0; x < width; ++x) *image->Pixel<Element>(y, x) = value(x, y);
    }
    return std::make_shared<ImageSourceFilter>(&views_, image);
  }

  // The position in the list is the input's index, so the order must be the one that the filter
  // expects.
  std::shared_ptr<const PixelStorage> Run(FilterBase2* node, const std::vector<std::shared_ptr<FilterBase2>>& inputs) {
    for (size_t i = 0; i < inputs.size(); ++i) node->SetInput(i, inputs[i]);
    base::thread::SequentialJobProcessor in_turn;
    return Evaluate(node, 4, &in_turn);
  }

  ViewRegistry views_;
};

// Nine taps are wider than two tiles of 4 pixels, so the weights come out right only if a tile
// also reads pixels beyond its own edge.
TEST_F(GraphFilters, BlurSpreadsAPixelAcrossTiles) {
  const auto point = Draw<float>(20, 11, [](int x, int y) { return x == 9 && y == 5; });
  for (const int radius : {8, 9}) {  // both have nine taps
    BlurFilter across(&views_, false, 4, 4, BlurFilter::kHorizontal), down(&views_, false, 4, 4, BlurFilter::kVertical);
    across.SetParameter({"radius", radius});
    down.SetParameter({"radius", radius});
    const auto row = Run(&across, {point}), column = Run(&down, {point});
    double sum = 0;
    // Five steps away the weight must be 0, which shows that the bell ends after four pixels on
    // either side. Dividing by the sum makes the nine weights add up to 1.
    for (int i = -5; i <= 5; ++i) sum += i < -4 || i > 4 ? 0 : std::exp(-0.5 * i * i / (1.7 * 1.7));
    for (int i = -5; i <= 5; ++i) {
      const double weight = i < -4 || i > 4 ? 0 : std::exp(-0.5 * i * i / (1.7 * 1.7)) / sum;
      EXPECT_NEAR(*row->Pixel<float>(5, 9 + i), weight, 1e-6) << i;
      EXPECT_NEAR(*column->Pixel<float>(5 + i, 9), weight, 1e-6) << i;
    }
    EXPECT_EQ(*row->Pixel<float>(4, 9), 0);
  }
}

TEST_F(GraphFilters, SetupPoissonWeighsTheGradientsOfTheSmoothedPhoto) {
  constexpr int kWidth = 23, kHeight = 17, kMargin = 2;
  const auto photo = [](int x, int y) { return 60 + (37 * x + 91 * y + x * y) % 9 + 4 * x; };
  const auto factor = [](int x, int y) { return 0.5 + 0.03 * x + 0.04 * y; };  // in 7 x 5 pixels
  const auto blurred = [](int x, int y) { return 0.3 + 0.02 * x + 0.01 * y; };
  constexpr double kClamp = 0.02, kWeight = 0.6;

  // Both are planes, so that a place between their pixels has the value of the plane, up to the last pixel.
  const auto at = [&](const auto& plane, int x, int y) {
    // The last column, 22, would lie at 22 * 7 / 23 = 6.7, beyond the last small pixel, and is
    // held at 6.
    const double u = std::min(x * 7.0 / kWidth, 6.0), v = std::min(y * 5.0 / kHeight, 4.0);
    const double origin = plane(0, 0);
    return origin + u * (plane(1, 0) - origin) + v * (plane(0, 1) - origin);
  };
  const auto smooth = [&](int x, int y) {
    const double value = photo(x, y) / 255.0;
    // At (0, 0) the photo is 60 / 255 = 0.235 and the blur 0.3. The difference of -0.065 is
    // clamped to -0.02, so the result is 0.235 + 0.6 * 0.02 = 0.247.
    return value - kWeight * std::clamp(value - at(blurred, x, y), -kClamp, kClamp);
  };
  const auto along = [&](int x, int y) {
    return x + 1 < kWidth ? (smooth(x + 1, y) - smooth(x, y)) * at(factor, x, y) : 0;
  };
  const auto down = [&](int x, int y) {
    return y + 1 < kHeight ? (smooth(x, y + 1) - smooth(x, y)) * at(factor, x, y) : 0;
  };

  for (const int tile : {0, 6}) {
    gradedit::SetupPoissonFilter setup(&views_, false, tile, tile, kMargin);
    setup.SetParameter({"smoothen_clamp", static_cast<float>(kClamp)});
    setup.SetParameter({"smoothen_weight", static_cast<float>(kWeight)});
    const auto result =
        Run(&setup, {Draw<uint8_t>(kWidth, kHeight, photo), Draw<float>(7, 5, factor), Draw<float>(7, 5, blurred)});
    // The loops below address pixels by this width, so a wrong one has to end the test here.
    ASSERT_EQ(result->columns(), kWidth + 2 * kMargin);
    for (int y = -kMargin; y < kHeight + kMargin; ++y) {
      for (int x = -kMargin; x < kWidth + kMargin; ++x) {
        const bool is_inside = x >= 0 && y >= 0 && x < kWidth && y < kHeight;
        const double across = along(x, y) - (x > 0 ? along(x - 1, y) : 0);
        const double below = down(x, y) - (y > 0 ? down(x, y - 1) : 0);
        EXPECT_NEAR(*result->Pixel<float>(y + kMargin, x + kMargin), is_inside ? -(across + below) : 0, 1e-6)
            << x << ", " << y;
      }
    }
  }
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph::filters
