#pragma once

#include "brisel/editing/filters/protos/edit_list.pb.h"
#include "filtering/filter/filter_info.h"

// The edit lists that auto-enhance keeps among its parameters, one a level.
namespace brisel_mobile_tamm::filtering::filter {

// What the host knows of the camera.
enum CameraKey { kCameraMake = 480, kCameraModel = 481, kIsoSpeed = 482 };

// An absent list is empty. Filters that are marked as not to be read are left out. False, and the list stays as it was,
// when the bytes are none.
bool ReadEditList(const FilterParameter& parameter, int level, brisel_editing_filters::EditList* list);
void WriteEditList(const brisel_editing_filters::EditList& list, int level, FilterParameter* parameter);

bool HasAutoEnhanceData(const brisel_editing_filters::EditList& list);
bool HasFaceData(const brisel_editing_filters::EditList& list);  // also when a search found none
bool HasRedeyeFilter(const brisel_editing_filters::EditList& list);

// False, and nothing changes, when the other list has none.
bool CopyAutoEnhanceDataFrom(const brisel_editing_filters::EditList& from, brisel_editing_filters::EditList* to);

// Afterwards both lists know the same of faces, even if that is nothing.
void CopyFaceData(const brisel_editing_filters::EditList& from, brisel_editing_filters::EditList* to);

// Appends a copy of a filter. False when there is none of that index.
bool CopyFilterAt(const brisel_editing_filters::EditList& from, int index, brisel_editing_filters::EditList* to);

// Takes over the red eyes, but only into a list without filters.
bool CopyRedeyeParamsFrom(const brisel_editing_filters::EditList& from, brisel_editing_filters::EditList* to);

// Adds what a run at the level should know: the level, the camera, and what the other level's list tells of the
// picture. True when there is something to write.
bool CompleteEditList(const FilterParameter& parameter, int level, const brisel_editing_filters::EditList& other,
                      brisel_editing_filters::EditList* list);

}  // namespace brisel_mobile_tamm::filtering::filter
