#pragma once

#include <cstdint>
#include <memory>

#include "base/application_if.h"
#include "filtering/gradedit/filter_base2.h"

namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph {

enum class GradEditMode { kSolution = 0, kToneMap = 1 };

// The graph that makes the tone map of a photo: the light that it would have if strong contrasts were weaker and weak
// ones as they are. It takes the photo's grey levels, as they are, in at most 1200 and in at most 512 pixels a side. A
// photo with more than 1200 gets the light that it has in 1200, so that what is saved is what was on screen. A kept
// solution lets a change of the black or the white point run the last operation alone. Without an application all runs
// on the calling thread.
std::shared_ptr<FilterBase2> BuildGradEditGraph(filter::ApplicationIF* application, int32_t thread_count,
                                                ViewRegistry* views, bool keeps_solution, int32_t tile_width,
                                                int32_t tile_height, std::shared_ptr<PixelStorage> photo,
                                                std::shared_ptr<PixelStorage> photo_1200,
                                                std::shared_ptr<PixelStorage> photo_512,
                                                GradEditMode mode = GradEditMode::kToneMap);

}  // namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph
