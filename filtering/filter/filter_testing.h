#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>

#include "base/opengles2/gl_testing.h"
#include "filtering/filter/empty_filter.h"
#include "filtering/filter/fake_application_if.h"
#include "filtering/filter/filter_registry.h"
#include "filtering/filter/shader_checks.h"

// For tests of filters: what one makes of a small picture on the real GL.
namespace brisel_mobile_tamm::filtering::filter {

inline RenderContext ContextOf(int width, int height) {
  RenderContext context;
  context.hundredPercentWidth = context.scaledWidth = context.previewWidth = width;
  context.hundredPercentHeight = context.scaledHeight = context.previewHeight = height;
  return context;
}

inline std::unique_ptr<FilterParameter> DefaultsOf(int32_t type) {
  return FilterRegistry::GetInstance().GetDescriptor(type)->CreateDefaultParameter();
}

inline base::opengles2::Pixels PixelsOf(const base::image::ImageDataWrapper& packed) {
  return {packed.data(), packed.data() + packed.stride() * packed.height()};
}

inline ApplicationIF::Image ImageOf(const base::opengles2::Pixels& pixels, int width, int height) {
  auto image = std::make_unique<base::image::ImageDataWrapper>(width, height);
  std::copy(pixels.begin(), pixels.end(), image->data());
  return image;
}

// Into a target of the picture's size.
inline base::opengles2::Pixels Draw(EmptyFilter* filter, const FilterParameter& parameter,
                                    const base::opengles2::Pixels& pixels, int width, int height) {
  RenderContext context = ContextOf(width, height);
  TileInfo tile;
  tile.width = width;
  tile.height = height;
  tile.sourceTexture = context.previewSrcTexture = base::opengles2::TextureOf(pixels, width, height);
  filter->PrepareOffscreen(parameter, context);
  base::opengles2::OffscreenRendererRenderBuffer target;
  target.SetSize(width, height);
  filter->RenderImage(parameter, context, tile, &target);
  base::opengles2::DeleteTexture(tile.sourceTexture);
  return base::opengles2::ReadBack(target);
}

// With a host whose photo has one colour.
class FilterTest : public testing::Test {
 protected:
  using Pixels = base::opengles2::Pixels;

  FilterTest() { Fill({200, 120, 60}); }

  void Fill(const Rgb& colour) {
    photo_.clear();
    for (int i = 0; i < kWidth * kHeight; ++i) {
      photo_.insert(photo_.end(), {uint8_t(colour[0]), uint8_t(colour[1]), uint8_t(colour[2]), 255});
    }
    application_.source = ImageOf(photo_, kWidth, kHeight);
  }

  std::unique_ptr<EmptyFilter> Create(int32_t type) {
    return FilterRegistry::GetInstance().CreateOffscreenFilter(type, &application_);
  }

  Pixels DrawPhoto(const FilterParameter& parameter) {
    return Draw(Create(parameter.GetFilterType()).get(), parameter, photo_, kWidth, kHeight);
  }

  static Rgb At(const Pixels& pixels, int x, int y) {
    const uint8_t* const pixel = &pixels[(y * kWidth + x) * 4];
    return {pixel[0], pixel[1], pixel[2]};
  }

  static constexpr int kWidth = 300, kHeight = 200;
  base::opengles2::GlForTesting gl_;
  FakeApplicationIF application_;
  Pixels photo_;
};

}  // namespace brisel_mobile_tamm::filtering::filter
