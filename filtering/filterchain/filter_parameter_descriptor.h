#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "filtering/filterchain/filter_parameter.h"

namespace brisel_mobile_tamm::filtering::filterchain {

// The keys of a filter type: the range and the default of each number, and the buffers and strings that a new parameter
// set carries. The geometry keys 610 to 618 belong to every type. What is marked as carried is only stored with the
// edit: its filter doesn't read it.
class FilterParameterDescriptor {
 public:
  struct Entry {
    int32_t key;
    float min, default_value, max;
  };

  using ClampFunction = bool (*)(FilterParameter* parameter);

  // With a function of its own a filter type clamps what its nested sets hold.
  FilterParameterDescriptor(int32_t filter_type, std::vector<Entry> entries, std::vector<int32_t> buffer_keys = {},
                            std::vector<int32_t> string_keys = {}, ClampFunction clamp = nullptr);

  int32_t GetFilterType() const { return filter_type_; }

  // An unknown key is logged and answers 0, 50 and 100.
  float GetMinValue(int32_t key) const { return DescriptionForParameter(key).min; }
  float GetDefaultValue(int32_t key) const { return DescriptionForParameter(key).default_value; }
  float GetMaxValue(int32_t key) const { return DescriptionForParameter(key).max; }

  std::unique_ptr<FilterParameter> CreateDefaultParameter() const;

  // Brings every number into its range; what is no number stays. True when one has changed.
  bool ClampParameter(FilterParameter* parameter) const;

 private:
  const Entry& DescriptionForParameter(int32_t key) const;

  int32_t filter_type_;
  std::vector<Entry> entries_;
  std::vector<int32_t> buffer_keys_;
  std::vector<int32_t> string_keys_;
  ClampFunction clamp_;
};

}  // namespace brisel_mobile_tamm::filtering::filterchain
