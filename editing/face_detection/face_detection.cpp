#include "editing/face_detection/face_detection.h"

#include "base/port/logging.h"

namespace brisel_editing_face_detection {

bool FillInFaceData(const FaceModuleData&, const buffer_t*, int, const FaceDetectorOptions&,
                    brisel_editing_filters::EditListFaceData*) {
  LOG(ERROR) << "FillInFaceData: this build can't detect faces yet.";
  return false;
}

}  // namespace brisel_editing_face_detection
