#pragma once

#include <string>
#include <vector>

namespace face_model {

// Runs the modules of a folder over photos as the editor does and tells for each what is found. The folder's
// portraits.txt says where faces are; every other photo has none. If a cascade is given, OpenCV runs it over the same
// pictures. A hit limit other than 0 takes the place of the finder's own.
void Judge(const std::string& folder, const std::string& cascade, int hit_limit,
           const std::vector<std::string>& photos);

}  // namespace face_model
