#include "filtering/filter/control_points_filter.h"

#include <gtest/gtest.h>

#include "base/opengles2/device.h"
#include "filtering/filter/filter_registry.h"
#include "filtering/filter/filter_testing.h"
#include "filtering/filter/shader_string.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::GpuVendor;
using base::opengles2::LargestDifference;
using base::opengles2::Pixels;

constexpr GpuVendor kVendors[] = {GpuVendor::kAdreno, GpuVendor::kOther};
constexpr int kWidth = 90, kHeight = 60;

// With a photo of soft colours, and the sizes in which it was asked for.
class Host : public FakeApplicationIF {
 public:
  Host() {
    source = std::make_unique<base::image::ImageDataWrapper>(kWidth, kHeight);
    for (int y = 0; y < kHeight; ++y) {
      for (int x = 0; x < kWidth; ++x) {
        uint8_t* pixel = source->PixelPointer(x, y);
        pixel[0] = 60 + x, pixel[1] = 100 + y, pixel[2] = 200 - x, pixel[3] = 255;
      }
    }
  }
  Image GetScaledSrcImage(int width, int height, int32_t type) override {
    asked_widths.push_back(width);
    return FakeApplicationIF::GetScaledSrcImage(width, height, type);
  }
  Pixels Photo() const { return Pixels(source->data(), source->data() + kWidth * kHeight * 4); }

  std::vector<int> asked_widths;
};

class WithImage : public TolvarOnScreenFilter {
 public:
  using TolvarOnScreenFilter::TolvarOnScreenFilter;

 protected:
  bool IsPrecalculated(const ControlPoint& point) const override { return !point.is_selected; }
};

void AddPoint(float x, float y, std::map<int32_t, float> values, FilterParameter* parameter) {
  auto point = FilterRegistry::GetInstance().GetDescriptor(300)->CreateDefaultParameter();
  point->SetParameterFloat(501, x);
  point->SetParameterFloat(502, y);
  for (const auto& [key, value] : values) point->SetParameterFloat(key, value);
  parameter->AddSubParameter(std::move(point));
}

class ControlPointsTest : public testing::Test {
 protected:
  ControlPointsTest() : parameter_(3) {
    AddPoint(0.2f, 0.3f, {{0, 40}}, &parameter_);
    AddPoint(1, 0.5f, {{0, -100}}, &parameter_);  // outside
    AddPoint(0.8f, 0.6f, {{1, 60}, {11, -70}, {203, 1}}, &parameter_);
    AddPoint(0.5f, 0.9f, {{202, 1}, {203, 1}}, &parameter_);  // shows its mask
  }
  ~ControlPointsTest() override { base::opengles2::SetGpuVendorForTesting(GpuVendor::kOther); }

  Pixels DrawPhoto(EmptyFilter* filter) {
    filter->SetupShaderProgram();
    return Draw(filter, parameter_, host_.Photo(), kWidth, kHeight);
  }

  base::opengles2::GlForTesting gl_;
  Host host_;
  FilterParameter parameter_;
};

TEST_F(ControlPointsTest, EveryFormOfTheShaderCompiles) {
  for (const GpuVendor vendor : kVendors) {
    base::opengles2::SetGpuVendorForTesting(vendor);
    for (int form_bits = 0; form_bits < 32; ++form_bits) {
      TolvarProgram::Form form;
      form.points = {(form_bits & 1) != 0, (form_bits & 2) != 0, false, (form_bits & 4) != 0};
      form.masks[3] = (form_bits & 2) != 0;
      form.with_cache = (form_bits & 8) != 0;
      form.alpha_output = (form_bits & 16) != 0;
      TolvarProgram program;
      program.Update(form);
      EXPECT_TRUE(
          base::opengles2::ShaderProgram().Build(ShaderString::Get("texturedrawimagecoord.vsh"), program.source()))
          << program.source();
    }
  }
}

TEST_F(ControlPointsTest, LookTheSameOnEveryGpu) {
  Pixels first;
  for (const GpuVendor vendor : kVendors) {
    base::opengles2::SetGpuVendorForTesting(vendor);
    TolvarOffscreenFilter filter({true, &host_});
    const Pixels drawn = DrawPhoto(&filter);
    EXPECT_GT(LargestDifference(drawn, host_.Photo()), 40);
    if (first.empty()) first = drawn;
    EXPECT_LE(LargestDifference(drawn, first), 1);
  }
}

TEST_F(ControlPointsTest, APointMayStandInThePrecalculatedImage) {
  TolvarOffscreenFilter plain({true, &host_});
  const Pixels expected = DrawPhoto(&plain);
  WithImage filter({false, &host_});
  host_.asked_widths.clear();
  EXPECT_LE(LargestDifference(DrawPhoto(&filter), expected), 3);
  EXPECT_LE(LargestDifference(DrawPhoto(&filter), expected), 3);
  EXPECT_EQ(host_.asked_widths, std::vector<int>{kWidth});  // the preview, once; the photo is there

  // Its changes show, too.
  parameter_.GetSubParameters()[0]->SetParameterFloat(0, -80);
  EXPECT_GT(LargestDifference(DrawPhoto(&filter), expected), 40);
  EXPECT_LE(LargestDifference(DrawPhoto(&filter), DrawPhoto(&plain)), 3);

  RenderContext large = ContextOf(4 * kWidth, 4 * kHeight);
  large.previewWidth = kWidth, large.previewHeight = kHeight;
  parameter_.SetParameterFloat(624, 1);
  filter.PrepareOnscreen(parameter_, large);
  EXPECT_EQ(host_.asked_widths.back(), 2 * kWidth);
}

TEST_F(ControlPointsTest, ShareOnePhotoInAllSizes) {
  TolvarOffscreenFilter large({true, &host_}), small({true, &host_});
  large.SetupShaderProgram();
  small.SetupShaderProgram();
  large.PrepareOnscreen(parameter_, ContextOf(kWidth, kHeight));
  SetRenderScaleMode(kRenderScaleSmall);
  small.PrepareOnscreen(parameter_, ContextOf(10, 7));
  ResetRenderScaleMode();
  EXPECT_EQ(host_.asked_widths, std::vector<int>{-1});
}

TEST_F(ControlPointsTest, ClampThreeValuesOfEachPoint) {
  const FilterParameterDescriptor& descriptor = *FilterRegistry::GetInstance().GetDescriptor(3);
  EXPECT_FALSE(descriptor.ClampParameter(&parameter_));
  FilterParameter& point = *parameter_.GetSubParameters()[2];
  for (int32_t key : {0, 1, 2, 4}) point.SetParameterFloat(key, key == 1 ? -300 : 300);
  EXPECT_TRUE(descriptor.ClampParameter(&parameter_));
  EXPECT_EQ(point.GetParameterFloat(0), 100);
  EXPECT_EQ(point.GetParameterFloat(1), -100);
  EXPECT_EQ(point.GetParameterFloat(2), 100);
  EXPECT_EQ(point.GetParameterFloat(4), 300);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
