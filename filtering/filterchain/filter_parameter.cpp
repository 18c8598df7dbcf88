#include "filtering/filterchain/filter_parameter.h"

#include <algorithm>

#include "base/math/trunc_to_int.h"
#include "base/port/logging.h"

namespace brisel_mobile_tamm::filtering::filterchain {

float FilterParameter::GetParameterFloat(int32_t key) const {
  auto value = floats_.find(key);
  return value == floats_.end() ? 0 : value->second;
}

int32_t FilterParameter::GetParameterInt(int32_t key) const { return base::TruncToInt(GetParameterFloat(key)); }

std::string FilterParameter::GetParameterString(int32_t key) const {
  auto value = strings_.find(key);
  return value == strings_.end() ? std::string() : value->second;
}

const FilterParameter::Buffer& FilterParameter::GetParameterBuffer(int32_t key) const {
  auto value = buffers_.find(key);
  if (value == buffers_.end()) {
    LOG(FATAL) << "The requested filter parameter type " << key << " doesn't exist in filter " << filter_type_ << ".";
  }
  return value->second;
}

void FilterParameter::SetParameterBuffer(int32_t key, const void* data, size_t size) {
  auto bytes = static_cast<const uint8_t*>(data);
  buffers_[key] = Buffer(bytes, bytes + size);
}

void FilterParameter::AppendToParameterBuffer(int32_t key, const void* data, size_t size) {
  auto bytes = static_cast<const uint8_t*>(data);
  Buffer& buffer = buffers_[key];
  buffer.insert(buffer.end(), bytes, bytes + size);
}

void FilterParameter::AddSubParameter(std::unique_ptr<FilterParameter> parameter) {
  parameter->is_sub_parameter_ = true;
  sub_parameters_.push_back(std::move(parameter));
}

std::unique_ptr<FilterParameter> FilterParameter::ReleaseSubParameter(const FilterParameter* parameter) {
  auto it = std::find_if(sub_parameters_.begin(), sub_parameters_.end(),
                         [parameter](const auto& sub) { return sub.get() == parameter; });
  CHECK_AS(it != sub_parameters_.end(), "it != sub_filter_parameters_.end()");
  std::unique_ptr<FilterParameter> released = std::move(*it);
  sub_parameters_.erase(it);
  released->is_sub_parameter_ = false;
  return released;
}

void FilterParameter::SetSubParameters(std::vector<std::unique_ptr<FilterParameter>> parameters) {
  sub_parameters_ = std::move(parameters);
  for (const auto& sub : sub_parameters_) sub->is_sub_parameter_ = true;
}

bool FilterParameter::Contains(const FilterParameter* parameter) const {
  return parameter == this || std::any_of(sub_parameters_.begin(), sub_parameters_.end(),
                                          [parameter](const auto& sub) { return sub->Contains(parameter); });
}

void FilterParameter::CopyFrom(const FilterParameter& other) {
  // The other set may be this one or nested in it: copy all before anything is replaced.
  std::vector<std::unique_ptr<FilterParameter>> sub_parameters;
  for (const auto& sub : other.sub_parameters_) sub_parameters.push_back(sub->Clone());
  floats_ = std::map<int32_t, float>(other.floats_);
  strings_ = std::map<int32_t, std::string>(other.strings_);
  buffers_ = std::map<int32_t, Buffer>(other.buffers_);
  SetSubParameters(std::move(sub_parameters));
}

std::unique_ptr<FilterParameter> FilterParameter::Clone() const {
  auto clone = std::make_unique<FilterParameter>(filter_type_);
  clone->CopyFrom(*this);
  return clone;
}

}  // namespace brisel_mobile_tamm::filtering::filterchain
