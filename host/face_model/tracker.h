#pragma once

#include <string>

namespace face_model {

// The module that follows faces from picture to picture and finds new ones with the detector of that finder. Takes and
// returns stored forms.
std::string MakeTracker(const std::string& finder);

}  // namespace face_model
