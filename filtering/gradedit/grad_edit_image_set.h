#pragma once

#include <cstdint>
#include <memory>

#include "base/application_if.h"
#include "base/image/imgproc/pixel_storage.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend {

// A photo's grey levels, in the sizes that its tone maps are made of.
class GradEditImageSet {
 public:
  using Image = std::shared_ptr<base::image::imgproc::PixelStorage>;

  // Asks the host for the photo of that size, or for a smaller one if a side exceeds the limit or it has more than
  // 8 megapixels. False if there is none.
  bool Build(filter::ApplicationIF* application, int32_t width, int32_t height, int32_t limit);

  const Image& photo() const { return photo_; }  // within the limit
  const Image& at_most_1200() const { return at_most_1200_; }
  const Image& at_most_512() const { return at_most_512_; }

 private:
  // The image itself if neither side exceeds the limit. Null if there is no memory for a smaller one.
  static Image FitInto(filter::ApplicationIF* application, const Image& image, int32_t limit);

  Image photo_, at_most_1200_, at_most_512_;
};

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend
