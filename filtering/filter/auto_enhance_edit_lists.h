#pragma once

#include "brisel/editing/filters/protos/edit_list.pb.h"
#include "filtering/filter/filter_info.h"

// The edit lists that auto-enhance keeps among its parameters, one a level.
namespace brisel_mobile_tamm::filtering::filter {

// An absent list is empty. Filters that are marked as not to be read are left out. False, and the list stays as it was,
// when the bytes are none.
bool ReadEditList(const FilterParameter& parameter, int level, brisel_editing_filters::EditList* list);
void WriteEditList(const brisel_editing_filters::EditList& list, int level, FilterParameter* parameter);

// Adds what a run at the level should know: the level, the camera, and what the other level's list tells of the
// picture. True when there is something to write.
bool CompleteEditList(const FilterParameter& parameter, int level, const brisel_editing_filters::EditList& other,
                      brisel_editing_filters::EditList* list);

}  // namespace brisel_mobile_tamm::filtering::filter
