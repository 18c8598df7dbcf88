#pragma once

#include <vector>

#include "brisel/editing/core/compact_face_params.pb.h"
#include "brisel/editing/filters/protos/edit_list.pb.h"

namespace brisel_editing_auto_enhance_halide {

using Faces = google::protobuf::RepeatedPtrField<brisel_editing_core::CompactFaceParams>;

// The faces of an edit list in pixels of an image of the given size, with those landmarks that are known here. Faces
// that were recorded without the size of their image keep their coordinates, as all do when the given size is empty.
std::vector<brisel_editing_core::CompactFaceParams> FacesForImage(const brisel_editing_filters::EditListFaceData& data,
                                                                  int width, int height);

// A face whose age is unknown has the age 0 and is none.
bool IsChild(const brisel_editing_core::CompactFaceParams& face);

}  // namespace brisel_editing_auto_enhance_halide
