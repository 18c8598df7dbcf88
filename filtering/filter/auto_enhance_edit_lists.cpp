#include "filtering/filter/auto_enhance_edit_lists.h"

#include <algorithm>
#include <string>

#include "base/port/logging.h"
#include "editing/auto_enhance/halide/edit_list.h"
#include "editing/auto_enhance/halide/message_bytes.h"
#include "filtering/filterchain/filter_parameter.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using brisel::ImageMetadata;
using brisel_editing_auto_enhance::Enums;
using brisel_editing_auto_enhance_halide::FindRedeyeFilterIndex;
using brisel_editing_auto_enhance_halide::ParseMessage;
using brisel_editing_auto_enhance_halide::SerializeMessage;
using brisel_editing_filters::AutoEnhanceData;
using brisel_editing_filters::EditList;
using brisel_editing_filters::FilterAttributes;

int32_t BufferKey(int level) { return 200 + level; }

bool IsNotToBeRead(const brisel_editing_filters::FilterParams& filter) {
  const auto& attributes = filter.filter_attributes().attributes();
  return std::count(attributes.begin(), attributes.end(), FilterAttributes::ATTRIBUTE_3) != 0;
}

// What the metadata of the picture already tell holds.
void AddCamera(const FilterParameter& parameter, AutoEnhanceData* data) {
  const std::string make = parameter.GetParameterString(kCameraMake);
  const std::string model = parameter.GetParameterString(kCameraModel);
  const int iso_speed = parameter.GetParameterInt(kIsoSpeed);
  ImageMetadata metadata = data->image_metadata();
  if (!metadata.IsInitialized()) {
    metadata.Clear();
    metadata.set_field_2(0);
    metadata.set_field_3(0);
  }
  const bool adds_make = !make.empty() && !metadata.has_camera_make();
  const bool adds_model = !model.empty() && !metadata.has_camera_model();
  const bool adds_iso_speed = iso_speed > 0 && !metadata.has_iso_speed();
  if (adds_make) metadata.set_camera_make(make);
  if (adds_model) metadata.set_camera_model(model);
  if (adds_iso_speed) metadata.set_iso_speed(iso_speed);
  if (adds_make || adds_model || adds_iso_speed) *data->mutable_image_metadata() = metadata;
}

}  // namespace

bool ReadEditList(const FilterParameter& parameter, int level, EditList* list) {
  const int32_t key = BufferKey(level);
  if (!parameter.HasBufferKey(key) || parameter.GetParameterBuffer(key).empty()) {
    list->Clear();
    return true;
  }
  const auto& bytes = parameter.GetParameterBuffer(key);
  if (!ParseMessage(bytes.data(), bytes.size(), list)) return false;
  auto* filters = list->mutable_filters();
  filters->erase(std::remove_if(filters->begin(), filters->end(), IsNotToBeRead), filters->end());
  return true;
}

void WriteEditList(const EditList& list, int level, FilterParameter* parameter) {
  const std::vector<uint8_t> bytes = SerializeMessage(list);
  parameter->SetParameterBuffer(BufferKey(level), bytes.data(), bytes.size());
}

bool HasAutoEnhanceData(const EditList& list) { return list.edit_list_data().has_auto_enhance_data(); }

bool HasFaceData(const EditList& list) { return list.edit_list_data().has_face_data(); }

bool HasRedeyeFilter(const EditList& list) { return FindRedeyeFilterIndex(list) >= 0; }

bool CopyAutoEnhanceDataFrom(const EditList& from, EditList* to) {
  if (!HasAutoEnhanceData(from)) return false;
  *to->mutable_edit_list_data()->mutable_auto_enhance_data() = from.edit_list_data().auto_enhance_data();
  return true;
}

void CopyFaceData(const EditList& from, EditList* to) {
  if (HasFaceData(from)) {
    *to->mutable_edit_list_data()->mutable_face_data() = from.edit_list_data().face_data();
  } else if (HasFaceData(*to)) {
    to->mutable_edit_list_data()->clear_face_data();
  }
}

bool CopyFilterAt(const EditList& from, int index, EditList* to) {
  if (index < 0 || index >= from.filters_size()) return false;
  *to->add_filters() = from.filters(index);
  return true;
}

bool CopyRedeyeParamsFrom(const EditList& from, EditList* to) {
  return to->filters().empty() && CopyFilterAt(from, FindRedeyeFilterIndex(from), to);
}

bool CompleteEditList(const FilterParameter& parameter, int level, const EditList& other, EditList* list) {
  const std::vector<uint8_t> before = SerializeMessage(*list);
  if (!HasAutoEnhanceData(*list) && CopyAutoEnhanceDataFrom(other, list)) {
    LOG(ERROR) << "startCPUJob: Copying autoenhancedata";
  }
  AutoEnhanceData* data = list->mutable_edit_list_data()->mutable_auto_enhance_data();
  data->set_auto_enhance_level(static_cast<Enums::AutoEnhanceLevel>(level));
  AddCamera(parameter, data);
  if (!HasFaceData(*list)) CopyFaceData(other, list);
  // Red eyes alone are no reason to write: the next run finds them in the other list again.
  const bool has_changed = SerializeMessage(*list) != before;

  if (!HasRedeyeFilter(*list) && HasRedeyeFilter(other) && !CopyRedeyeParamsFrom(other, list)) {
    LOG(ERROR) << "startCPUJob: CopyRedeyeParamsFrom failed";
  }
  return has_changed;
}

}  // namespace brisel_mobile_tamm::filtering::filter
