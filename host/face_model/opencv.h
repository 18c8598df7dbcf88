#pragma once

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/imgcodecs.hpp>
#include <opencv2/imgproc.hpp>
#include <opencv2/objdetect.hpp>
#undef int64
#undef uint64

#include "eim_ByteImage.h"

namespace face_model {

// The picture's own pixels, as OpenCV takes them.
inline cv::Mat Wrapped(const eim_ByteImage& picture) {
  return cv::Mat(picture.height(), picture.width(), CV_8U, const_cast<uint8_t*>(picture.row(0)));
}

}  // namespace face_model
