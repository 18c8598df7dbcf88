#pragma once

#include "pipelines/runtime/buffer.h"

namespace brisel_mobile_tamm::base::image {

// 8-bit images in any layout. Channels that the source lacks become 255. False, with a log line, when an image has no
// pixels or a pipeline refuses it.

// Between images of one size.
bool CopyImageBuffer(const buffer_t* source, buffer_t* destination);

// Scales when the sizes differ.
bool CopyOrResizeImageBuffer(const buffer_t* source, buffer_t* destination);

}  // namespace brisel_mobile_tamm::base::image
