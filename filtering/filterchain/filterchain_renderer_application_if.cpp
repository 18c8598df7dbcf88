#include "filtering/filterchain/filterchain_renderer_application_if.h"

#include "base/image/convert.h"
#include "base/image/scale.h"
#include "base/port/logging.h"

namespace brisel_mobile_tamm::filtering::filterchain {

using base::image::ImageDataWrapper;

filter::ApplicationIF::Image FilterchainRendererApplicationIF::GetScaledSrcImage(int width, int height, int32_t type) {
  CHECK_AS(source_image_, "source_image_ != nullptr") << "Source image is null.";
  Image image = source_image_->View();
  const bool own_size = width == -1 || height == -1;
  if (!own_size && (width != image->width() || height != image->height())) {
    image = base::image::ScaleImageDown(*image, width, height);
  }
  if (!image || type == base::image::ImageDataType_RGBA8) return image;
  return base::image::ConvertPixels(image->data(), image->width(), image->height(), image->stride(), type);
}

filter::ApplicationIF::Image FilterchainRendererApplicationIF::GetPreviewSrcImage(int width, int height, int32_t type) {
  CHECK_AS(preview_image_, "preview_image_ != nullptr") << "Preview image is null.";
  CHECK_AS(type == base::image::ImageDataType_RGBA8, "type == ImageDataType_RGBA8") << "Only RGBA type supported.";
  const bool own_size = width == -1 || height == -1;
  if (own_size || (width == preview_image_->width() && height == preview_image_->height())) {
    return preview_image_->View();
  }
  return base::image::ResizeBilinear(*preview_image_, width, height);
}

std::unique_ptr<base::image::ImageHistogram> FilterchainRendererApplicationIF::GetPreviewHistogram() {
  if (!preview_histogram_) return nullptr;
  return std::make_unique<base::image::ImageHistogram>(*preview_histogram_);
}

bool FilterchainRendererApplicationIF::VisitScaledSrcImage(ImageDataVisitor* visitor) {
  if (!source_image_) return false;
  visitor->Visit(source_image_->data(), source_image_->width(), source_image_->height(), source_image_->stride(),
                 source_image_->type());
  return true;
}

}  // namespace brisel_mobile_tamm::filtering::filterchain
