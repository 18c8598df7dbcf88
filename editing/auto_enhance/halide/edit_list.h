#pragma once

#include <algorithm>

#include "brisel/editing/filters/protos/edit_list.pb.h"
#include "brisel/editing/filters/protos/filter_params.pb.h"

// An edit list keeps the parameters of each stage of auto-enhance in a filter of its own, as the extension that belongs
// to the stage. `Stage` below is the type of such an extension's identifier, for instance vignette_filter_params.
namespace brisel_editing_auto_enhance_halide {

// Whether the filter comes from auto-enhance, not from the user.
bool IsAutoEnhanceFilter(const brisel_editing_filters::FilterParams& filter);

// The first filter that holds red eyes; -1 and null when there is none.
int FindRedeyeFilterIndex(const brisel_editing_filters::EditList& list);
const brisel_editing_filters::FilterParams* FindRedeyeFilter(const brisel_editing_filters::EditList& list);

// Adds what the other list holds. Parameters of stages that both have are merged.
void AddEditList(const brisel_editing_filters::EditList& incoming, brisel_editing_filters::EditList* list);

// Replaces the filters of auto-enhance by a new one for each stage that it estimates. Found red eyes stay, and so does
// what others made.
void BuildFreshEditList(brisel_editing_filters::EditList* list);

// The filter that holds the stage's parameters, the last if there are several; null when there is none.
template <class Stage>
const brisel_editing_filters::FilterParams* FindFilter(const brisel_editing_filters::EditList& list,
                                                       const Stage& stage) {
  const auto& filters = list.filters();
  const auto found =
      std::find_if(filters.rbegin(), filters.rend(), [&](const auto& filter) { return filter.HasExtension(stage); });
  return found == filters.rend() ? nullptr : &*found;
}

template <class Stage>
brisel_editing_filters::FilterParams* FindFilter(brisel_editing_filters::EditList* list, const Stage& stage) {
  return const_cast<brisel_editing_filters::FilterParams*>(FindFilter(*list, stage));
}

}  // namespace brisel_editing_auto_enhance_halide
