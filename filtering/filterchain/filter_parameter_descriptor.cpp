#include "filtering/filterchain/filter_parameter_descriptor.h"

#include "base/port/logging.h"
#include "base/strings/string_printf.h"
#include "filtering/parameter_keys.h"

namespace brisel_mobile_tamm::filtering::filterchain {
namespace {

constexpr FilterParameterDescriptor::Entry kGeometryEntries[] = {
    {kCropLeft, 0, 0, 1},
    {kCropTop, 0, 0, 1},
    {kCropWidth, 0, 1, 1},
    {kCropHeight, 0, 1, 1},
    {kStraightenAngle, -45, 0, 45},
    {kAspectRatio, 0, 0, 2},
    {kPostRotation, 0, 0, 3},
    {kImageWidth, 0, 0, 2147483648},
    {kImageHeight, 0, 0, 2147483648},
};

constexpr FilterParameterDescriptor::Entry kUnknown = {0, 0, 50, 100};

}  // namespace

FilterParameterDescriptor::FilterParameterDescriptor(int32_t filter_type, std::vector<Entry> entries,
                                                     std::vector<int32_t> buffer_keys, std::vector<int32_t> string_keys,
                                                     ClampFunction clamp)
    : filter_type_(filter_type),
      entries_(std::move(entries)),
      buffer_keys_(std::move(buffer_keys)),
      string_keys_(std::move(string_keys)),
      clamp_(clamp) {}

const FilterParameterDescriptor::Entry& FilterParameterDescriptor::DescriptionForParameter(int32_t key) const {
  for (const Entry& entry : kGeometryEntries) {
    if (entry.key == key) return entry;
  }
  for (const Entry& entry : entries_) {
    if (entry.key == key) return entry;
  }
  LOG(ERROR) << base::StringPrintf("%s: could not find parameter:(%d) in filter:(%d)", "DescriptionForParameter", key,
                                   filter_type_);
  return kUnknown;
}

std::unique_ptr<FilterParameter> FilterParameterDescriptor::CreateDefaultParameter() const {
  auto parameter = std::make_unique<FilterParameter>(filter_type_);
  for (const Entry& entry : entries_) parameter->SetParameterFloat(entry.key, entry.default_value);
  for (int32_t key : buffer_keys_) parameter->SetParameterBuffer(key, nullptr, 0);
  for (int32_t key : string_keys_) parameter->SetParameterString(key, "");
  if (!entries_.empty()) parameter->SetActiveKey(entries_.front().key);
  return parameter;
}

bool FilterParameterDescriptor::ClampParameter(FilterParameter* parameter) const {
  if (clamp_) return clamp_(parameter);
  bool has_changed = false;
  for (const auto& [key, value] : parameter->GetFloatMap()) {
    const Entry& entry = DescriptionForParameter(key);
    if (!(value < entry.min || value > entry.max)) continue;
    parameter->SetParameterFloat(key, value < entry.min ? entry.min : entry.max);
    has_changed = true;
  }
  return has_changed;
}

}  // namespace brisel_mobile_tamm::filtering::filterchain
