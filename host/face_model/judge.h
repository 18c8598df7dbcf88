#pragma once

#include <string>
#include <vector>

namespace face_model {

// Runs the modules of a folder over photos as the editor does and tells for each what is found. The folder's
// portraits.txt says where faces are; every other photo has none. If a cascade is given, OpenCV runs it over the same
// pictures.
void Judge(const std::string& folder, const std::string& cascade, const std::vector<std::string>& photos);

}  // namespace face_model
