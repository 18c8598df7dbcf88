#pragma once

#include <memory>

#include "base/application_if.h"

namespace brisel_mobile_tamm::filtering::filter {

// The host's preview picture, fetched once for the jobs that blur it again at every move of a finger. They follow each
// other on the main worker.
class PreviewCache {
 public:
  const base::image::ImageDataWrapper* Get(ApplicationIF* application) {
    if (!image_) image_ = application->GetPreviewSrcImage(-1, -1, base::image::ImageDataType_RGBA8);
    return image_.get();
  }

 private:
  std::unique_ptr<base::image::ImageDataWrapper> image_;
};

}  // namespace brisel_mobile_tamm::filtering::filter
