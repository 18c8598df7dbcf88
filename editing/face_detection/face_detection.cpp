#include "editing/face_detection/face_detection.h"

#include <algorithm>
#include <memory>
#include <new>

#include "base/image/copy_image_buffer.h"
#include "base/image/imagedata_wrapper.h"
#include "base/port/logging.h"
#include "editing/face_detection/face_detector.h"
#include "ert_Parts.h"

namespace brisel_editing_face_detection {

bool FillInFaceData(const FaceModuleData& modules, const buffer_t* image, int long_side,
                    const FaceDetectorOptions& options, brisel_editing_filters::EditListFaceData* face_data,
                    const std::function<bool()>& should_cancel) {
  if (modules[kFaceFinder].empty() && modules[kLandmarks].empty()) {
    LOG(ERROR) << "FillInFaceData: module_data is not valid.";
    return false;
  }
  const int image_width = image->extent[0], image_height = image->extent[1];
  if (std::min({image_width, image_height, long_side}) < 1) {
    LOG(ERROR) << "FillInFaceData: image width or height is invalid.";
    return false;
  }
  const float scale = static_cast<float>(long_side) / std::max(image_width, image_height);
  const auto scaled = [&](int side) { return std::max(1, static_cast<int>(scale * side)); };
  const bool is_wide = image_width > image_height;
  const int width = is_wide ? long_side : scaled(image_width), height = is_wide ? scaled(image_height) : long_side;

  const bool is_safe = brisel_mobile_tamm::base::image::SizeIsSafe(width, height);
  const std::unique_ptr<uint8_t[]> rgb(is_safe ? new (std::nothrow) uint8_t[size_t{3} * width * height] : nullptr);
  if (!rgb) {
    LOG(ERROR) << "FillInFaceData: face_detection_rgb allocation failed.";
    return false;
  }
  buffer_t copy = PixelBuffer(rgb.get(), width, height, 3, 3 * width);
  if (!brisel_mobile_tamm::base::image::CopyOrResizeImageBuffer(image, &copy)) {
    LOG(ERROR) << "FillInFaceData: ResizeBilinear failed.";
    return false;
  }

  FaceDetector detector;
  detector.Init(modules, options);
  std::vector<FaceDetector::Face> faces;
  const ert_CancelScope scope(should_cancel);
  if (!detector.DetectFaces(rgb.get(), width, height, 0, &faces)) {
    LOG(ERROR) << "Face detector failed.";
    return false;
  }
  face_data->Clear();
  face_data->set_image_width(width);
  face_data->set_image_height(height);
  face_data->mutable_compact_face_params()->Add(faces.begin(), faces.end());
  return true;
}

}  // namespace brisel_editing_face_detection
