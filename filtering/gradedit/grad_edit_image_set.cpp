#include "filtering/gradedit/grad_edit_image_set.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/image/imgproc/resample.h"
#include "base/port/system.h"
#include "filtering/gradedit/parallel_job_processor.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend {
namespace {

using base::image::imgproc::ElementType;
using base::image::imgproc::PixelStorage;

// The host's pixels, seen as an image.
struct Photo {
  explicit Photo(filter::ApplicationIF::Image image) : pixels(std::move(image)) {
    view.Init(pixels->width(), pixels->height(), 1, ElementType::kUint8, pixels->data(), pixels->stride());
  }
  const filter::ApplicationIF::Image pixels;
  PixelStorage view;
};

}  // namespace

bool GradEditImageSet::Build(filter::ApplicationIF* application, int32_t width, int32_t height, int32_t limit) {
  constexpr int32_t kMiddle = 1200, kSmall = 512;
  constexpr double kMostPixels = 8'000'000;
  const double pixels = static_cast<double>(width) * height, longest = std::max(width, height);
  const auto ask = [&](int32_t most) -> Image {
    const double scale = std::min({1.0, std::sqrt(kMostPixels / pixels), most / longest});
    const auto scaled = [scale](int32_t side) { return std::max(1, static_cast<int32_t>(side * scale + 0.5)); };
    auto image = application->GetScaledSrcImage(scaled(width), scaled(height), base::image::ImageDataType_Luma8);
    if (!image) return nullptr;
    const auto photo = std::make_shared<Photo>(std::move(image));
    return FitInto(application, Image(photo, &photo->view), most);
  };
  // The host scales the smaller one, too, or it would be another one than a preview's.
  const bool is_large = std::min<double>(limit, longest) > kMiddle;
  if (is_large) photo_ = ask(limit);
  at_most_1200_ = ask(kMiddle);
  if (!at_most_1200_) return false;
  if (!is_large) photo_ = FitInto(application, at_most_1200_, limit);
  at_most_512_ = FitInto(application, at_most_1200_, kSmall);
  return photo_ && at_most_512_;
}

GradEditImageSet::Image GradEditImageSet::FitInto(filter::ApplicationIF* application, const Image& image,
                                                  int32_t limit) {
  const int32_t longest = std::max(image->columns(), image->rows());
  if (longest <= limit) return image;
  const float scale = (limit + 0.999f) / longest;
  const auto scaled = [scale](int32_t side) { return std::max(1, static_cast<int32_t>(side * scale)); };
  parallel::ParallelSynchonizedQVXJobProcessor processor(application);
  auto smaller = std::make_shared<PixelStorage>();
  const bool has_memory = base::image::imgproc::DownscalePixelStorage(
      *image, scaled(image->columns()), scaled(image->rows()), 5, smaller.get(), {base::GetCpuCount(), &processor});
  return has_memory ? smaller : nullptr;
}

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend
