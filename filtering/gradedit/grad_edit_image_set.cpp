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
  constexpr double kMostPixels = 8'000'000;
  const double pixels = static_cast<double>(width) * height;
  double scale = std::min(1.0, std::sqrt(kMostPixels / pixels));
  if (std::max(width, height) * scale > limit) scale = static_cast<double>(limit) / std::max(width, height);
  const auto scaled = [scale](int32_t side) { return std::max(1, static_cast<int32_t>(side * scale + 0.5)); };
  auto image = application->GetScaledSrcImage(scaled(width), scaled(height), base::image::ImageDataType_Luma8);
  if (!image) return false;

  const auto photo = std::make_shared<Photo>(std::move(image));
  const Image full(photo, &photo->view);
  at_most_1200_ = FitInto(application, full, 1200);
  if (at_most_1200_) at_most_512_ = FitInto(application, at_most_1200_, 512);
  if (at_most_512_) full_ = full;
  return full_ != nullptr;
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
