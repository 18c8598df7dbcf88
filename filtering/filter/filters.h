#pragma once

#include "filtering/filter/filter_info.h"

// Every filter type. Each stands in a file of its own, beside its shader.
namespace brisel_mobile_tamm::filtering::filter {

FilterInfo EmptyFilterInfo();
FilterInfo TuneImageFilterInfo();
FilterInfo DetailsFilterInfo();
FilterInfo DramaFilterInfo();
FilterInfo BWFilterInfo();
FilterInfo FilmBaseFilterInfo();
FilterInfo VintageFilterInfo();
FilterInfo RetroFilterInfo();
FilterInfo FixedFrameFilterInfo();
FilterInfo CenterFocusFilterInfo();
FilterInfo TiltAndShiftFilterInfo();
FilterInfo GradEditFilterInfo();
FilterInfo TolvarFilterInfo();  // colour control points
FilterInfo CropFilterInfo();
FilterInfo AutoEnhanceFilterInfo();

// Whether a frame looks different when it is mirrored.
bool FrameShouldShuffle(int frame);

}  // namespace brisel_mobile_tamm::filtering::filter
