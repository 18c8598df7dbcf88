#pragma once

#include <functional>

#include "brisel/editing/filters/protos/edit_list.pb.h"
#include "editing/face_detection/face_modules.h"
#include "pipelines/runtime/buffer.h"

namespace brisel_editing_face_detection {

// Finds the faces of an 8-bit image on a copy whose longer side has the given length. On success the face data hold
// them, in pixels of that copy, and its size; else they stay as they were and the log tells why. Any thread may ask
// should_cancel; once it is true the search fails.
bool FillInFaceData(
    const FaceModuleData& modules, const buffer_t* image, int long_side, const FaceDetectorOptions& options,
    brisel_editing_filters::EditListFaceData* face_data,
    const std::function<bool()>& should_cancel = [] { return false; });

}  // namespace brisel_editing_face_detection
