#include <gtest/gtest.h>

#include <cmath>
#include <numeric>

#include "base/port/system.h"
#include "base/thread/worker_thread_pool.h"
#include "filtering/filter/filter_testing.h"
#include "filtering/filterchain/filter_chain_renderer.h"

// What must hold for every filter type, at its default settings.
namespace brisel_mobile_tamm::filtering::filterchain {
namespace {

using base::image::ImageDataWrapper;
using base::opengles2::LargestDifference;
using base::opengles2::Pixels;

std::unique_ptr<ImageDataWrapper> Hills(int width, int height) {
  auto photo = std::make_unique<ImageDataWrapper>(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      uint8_t* pixel = photo->PixelPointer(x, y);
      for (int c = 0; c < 3; ++c) pixel[c] = 128 + 100 * std::sin(x * 0.05 + c) * std::cos(y * 0.07 - c);
      pixel[3] = 255;
    }
  }
  return photo;
}

class EveryFilter : public testing::TestWithParam<int32_t> {
 protected:
  ~EveryFilter() override {
    base::thread::ShutDownWorkerThreadPool();
    base::SetCpuCountForTesting(0);
  }

  std::unique_ptr<FilterParameter> Defaults() const { return filter::DefaultsOf(GetParam()); }

  Pixels Export(int width, int height, int cores) const { return Export(Defaults(), width, height, cores); }

  static Pixels Export(std::unique_ptr<FilterParameter> parameter, int width, int height, int cores) {
    base::thread::ShutDownWorkerThreadPool();
    base::SetCpuCountForTesting(cores);
    const auto image = Hills(width, height);
    filter::HostWithPictures host(image->Clone());
    FilterChain chain;
    chain.AddFilterParameter(std::move(parameter));
    FilterChainRenderer(&host).Render(chain, 3, image.get());
    return filter::PixelsOf(*image);
  }

  base::opengles2::GlForTesting gl_;
};

TEST_P(EveryFilter, TakesEverySizeOnAnyNumberOfCores) {
  for (const auto& [width, height] : {std::pair(1, 1), {1, 300}, {40, 3}, {1100, 700}}) {
    const Pixels one = Export(width, height, 1), eight = Export(width, height, 8);
    EXPECT_FALSE(one.empty());
    if (GetParam() == FilterType::kBlackAndWhite) continue;  // its grain differs from run to run
    EXPECT_LE(LargestDifference(one, eight), 1) << width << " x " << height;
  }
}

TEST_P(EveryFilter, LooksAlikeOnScreenAndOff) {
  const int width = 300, height = 200;
  filter::HostWithPictures host(Hills(width, height));
  const auto preview = filter::FilterRegistry::GetInstance().CreateFilter(GetParam(), &host, false);
  const Pixels on_screen = filter::Draw(preview.get(), *Defaults(), filter::PixelsOf(*host.source), width, height);
  const Pixels exported = Export(width, height, 8);
  if (GetParam() != FilterType::kBlackAndWhite) {
    EXPECT_LE(LargestDifference(on_screen, exported), 2);
  } else {
    const auto mean = [](const Pixels& pixels) {
      return std::accumulate(pixels.begin(), pixels.end(), 0.0) / pixels.size();
    };
    EXPECT_NEAR(mean(on_screen), mean(exported), 1);
  }
}

TEST_P(EveryFilter, SetsOnlyWhatItsShaderReads) {
  testing::internal::CaptureStderr();
  Export(40, 30, 2);
  EXPECT_EQ(testing::internal::GetCapturedStderr().find("has no uniform"), std::string::npos);
}

// Hosts pass on what they stored long ago, or what others sent.
TEST_P(EveryFilter, TakesAnyNumbers) {
  const auto defaults = Defaults();
  for (const float number : {std::nanf(""), 3e38f, -3e38f, -101.0f}) {
    auto parameter = defaults->Clone();
    for (const auto& [key, value] : defaults->GetFloatMap()) parameter->SetParameterFloat(key, number);
    EXPECT_FALSE(Export(std::move(parameter), 40, 30, 2).empty()) << number;
  }
}

using ToneFilters = filter::FilterTest;

TEST_F(ToneFilters, LeaveThePhotoAloneUntilASliderMoves) {
  photo_ = base::opengles2::NoisePixels(kWidth * kHeight * 4);
  application_.source = filter::ImageOf(photo_, kWidth, kHeight);
  constexpr int32_t kSmartContrast = 10, kStructure = 16;
  for (const auto& [type, key] : {std::pair(FilterType::kTuneImage, kSmartContrast),
                                  {FilterType::kDetails, kStructure},
                                  {FilterType::kDrama, kStrength}}) {
    const auto parameter = filter::DefaultsOf(type);
    parameter->SetParameterFloat(key, 0);
    EXPECT_EQ(LargestDifference(DrawPhoto(*parameter), photo_), 0) << type;
    parameter->SetParameterFloat(key, 100);
    EXPECT_GT(LargestDifference(DrawPhoto(*parameter), photo_), 10) << type;
  }
}

std::vector<int32_t> Types() {
  std::vector<int32_t> types;
  for (int32_t type = 0; type < 1000; ++type) {
    if (filter::FilterRegistry::GetInstance().HasFilter(type)) types.push_back(type);
  }
  return types;
}
INSTANTIATE_TEST_SUITE_P(Types, EveryFilter, testing::ValuesIn(Types()));

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filterchain
