#include <algorithm>

#include "base/image/crop.h"
#include "base/thread/worker_thread_pool.h"
#include "filtering/filter/empty_filter.h"
#include "filtering/filter/filters.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

enum Key { kLeft = 43, kRight = 44, kTop = 45, kBottom = 46 };

// Crops images in memory; what it draws stays as it is, since the user still moves the crop on it.
class CropFilterStub : public EmptyFilter {
 public:
  using EmptyFilter::EmptyFilter;

  int32_t GetFilterType() const override { return FilterType::kCrop; }

  void PrepareOffscreen(const FilterParameter& parameter, const RenderContext&) override {
    const auto edge = [&](int32_t key) { return std::clamp(parameter.GetParameterFloat(key), 0.0f, 1.0f); };
    state_.crop = {edge(kLeft), edge(kTop), edge(kRight) - edge(kLeft), edge(kBottom) - edge(kTop)};
  }

  bool ApplyToImage(base::image::ImageDataWrapper* image) override {
    state_.minimumSize = 32;
    return ApplyCropStraightenToImage(state_, &base::thread::WorkerThreadPool::GetInstance(application_if_), image);
  }

 private:
  base::image::CropGeometryState state_;
};

}  // namespace

FilterInfo CropFilterInfo() {
  FilterFlags flags;
  flags.needsImageData = flags.rendersWholeImage = true;
  return {MakeCreateFunction<CropFilterStub>(), flags,
          FilterParameterDescriptor(FilterType::kCrop, {{42, 0, 0, 8},  // carried
                                                        {kLeft, 0, 0, 1},
                                                        {kRight, 0, 1, 1},
                                                        {kTop, 0, 0, 1},
                                                        {kBottom, 0, 1, 1},
                                                        {40, 0, 0, 1}})};  // carried
}

}  // namespace brisel_mobile_tamm::filtering::filter
