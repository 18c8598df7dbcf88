#pragma once

#include "filtering/filter/filter_info.h"

// Every filter type. Each stands in a file of its own, beside its shader.
namespace brisel_mobile_tamm::filtering::filter {

FilterInfo TuneImageFilterInfo();
FilterInfo DetailsFilterInfo();
FilterInfo DramaFilterInfo();
FilterInfo BWFilterInfo();

}  // namespace brisel_mobile_tamm::filtering::filter
