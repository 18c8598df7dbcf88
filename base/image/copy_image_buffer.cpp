#include "base/image/copy_image_buffer.h"

#include "base/image/copy_photo.h"
#include "base/port/logging.h"
#include "pipelines/copy_image_uint8_filter.h"
#include "pipelines/resize_image_bilinear.h"

namespace brisel_mobile_tamm::base::image {
namespace {

// Descriptors leave the dimensions that an image lacks at 0, where the pipeline wants one element.
buffer_t WithAllDimensions(buffer_t buffer) {
  for (int d = 0; d < 4; ++d) {
    if (buffer.extent[d] == 0) buffer.extent[d] = 1;
    if (buffer.stride[d] == 0) buffer.stride[d] = 1;
  }
  return buffer;
}

// Without pixels a pipeline would take the call for a question, and answer that all is well.
bool HavePixels(const buffer_t& source, const buffer_t& destination) {
  const bool have_pixels = source.host && destination.host;
  if (!have_pixels) LOG(ERROR) << "CopyImageBuffer: an image has no pixels.";
  return have_pixels;
}

}  // namespace

bool CopyImageBuffer(const buffer_t* source, buffer_t* destination) {
  if (!HavePixels(*source, *destination)) return false;
  buffer_t from = WithAllDimensions(*source), to = WithAllDimensions(*destination);
  return CopyPhoto(from, to) || copy_image_uint8_filter(&from, &to) == 0;
}

bool CopyOrResizeImageBuffer(const buffer_t* source, buffer_t* destination) {
  const int32_t *from = source->extent, *to = destination->extent;
  if (from[0] == to[0] && from[1] == to[1]) return CopyImageBuffer(source, destination);
  if (!HavePixels(*source, *destination)) return false;
  buffer_t input = *source;
  return resize_image_bilinear(&input, from[0], from[1], from[2], to[0], to[1], to[2], destination) == 0;
}

}  // namespace brisel_mobile_tamm::base::image
