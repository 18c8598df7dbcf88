#include <algorithm>

#include "base/image/crop.h"
#include "filtering/filter/empty_filter.h"
#include "filtering/filter/filters.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::image::ImageDataWrapper;

// Crops images in memory; what it draws stays as it is, since the user still moves the crop on it.
class CropFilterStub : public EmptyFilter {
 public:
  using EmptyFilter::EmptyFilter;

  int32_t GetFilterType() const override { return 6; }

  bool Prepare(const FilterParameter& parameter, const RenderContext& context) override {
    const auto edge = [&](int32_t key) { return std::clamp(parameter.GetParameterFloat(key), 0.0f, 1.0f); };
    crop_ = {edge(43), edge(45), edge(44) - edge(43), edge(46) - edge(45)};
    return EmptyFilter::Prepare(parameter, context);
  }

  bool ApplyToImage(ImageDataWrapper* image) override {
    constexpr int kLeastSide = 32;
    if (!image->data() || image->width() < 1 || image->height() < 1) return false;
    if (image->type() != base::image::ImageDataType_RGBA8) return false;
    const int least = std::min({image->width(), image->height(), kLeastSide});
    base::image::PixelRect rect = NormalizedRectToPixelRect(crop_, image->width(), image->height());
    rect.width = std::max(rect.width, least);
    rect.height = std::max(rect.height, least);
    if (rect.width > image->width() - rect.x || rect.height > image->height() - rect.y) return false;
    base::image::CropImageInPlace(rect, image);
    return true;
  }

 private:
  base::image::NormalizedRect crop_;
};

}  // namespace

FilterInfo CropFilterInfo() {
  FilterFlags flags;
  flags.needsImageData = flags.rendersWholeImage = true;
  return {MakeCreateFunction<CropFilterStub>(), flags,
          FilterParameterDescriptor(6, {{42, 0, 0, 8},     // carried
                                        {43, 0, 0, 1},     // left, right, top, bottom
                                        {44, 0, 1, 1},     //
                                        {45, 0, 0, 1},     //
                                        {46, 0, 1, 1},     //
                                        {40, 0, 0, 1}})};  // carried
}

}  // namespace brisel_mobile_tamm::filtering::filter
