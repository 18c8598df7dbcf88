#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace brisel_mobile_tamm::filtering::filterchain {

// What drives one filter: values by integer key, and nested sets (the control points). Java holds these by handle.
class FilterParameter {
 public:
  using Buffer = std::vector<uint8_t>;

  explicit FilterParameter(int32_t filter_type) : filter_type_(filter_type) {}
  FilterParameter(const FilterParameter&) = delete;
  FilterParameter& operator=(const FilterParameter&) = delete;

  int32_t GetFilterType() const { return filter_type_; }

  // The key that the user edits at the moment.
  int32_t GetActiveKey() const { return active_key_; }
  void SetActiveKey(int32_t key) { active_key_ = key; }

  bool HasFloatKey(int32_t key) const { return floats_.count(key) != 0; }
  bool HasStringKey(int32_t key) const { return strings_.count(key) != 0; }
  bool HasBufferKey(int32_t key) const { return buffers_.count(key) != 0; }
  bool HasKey(int32_t key) const { return HasFloatKey(key) || HasStringKey(key) || HasBufferKey(key); }

  // An absent number is 0, an absent string empty. Ask HasBufferKey first: an absent buffer ends the process.
  float GetParameterFloat(int32_t key) const;
  int32_t GetParameterInt(int32_t key) const;
  std::string GetParameterString(int32_t key) const;
  const Buffer& GetParameterBuffer(int32_t key) const;

  void SetParameterFloat(int32_t key, float value) { floats_[key] = value; }
  void SetParameterInt(int32_t key, int32_t value) { floats_[key] = static_cast<float>(value); }
  void SetParameterString(int32_t key, const std::string& value) { strings_[key] = value; }
  void SetParameterBuffer(int32_t key, const void* data, size_t size);
  void AppendToParameterBuffer(int32_t key, const void* data, size_t size);

  const std::map<int32_t, float>& GetFloatMap() const { return floats_; }
  const std::map<int32_t, std::string>& GetStringMap() const { return strings_; }
  const std::map<int32_t, Buffer>& GetBufferMap() const { return buffers_; }

  const std::vector<std::unique_ptr<FilterParameter>>& GetSubParameters() const { return sub_parameters_; }
  void AddSubParameter(std::unique_ptr<FilterParameter> parameter);
  std::unique_ptr<FilterParameter> ReleaseSubParameter(const FilterParameter* parameter);
  void ClearSubParameters() { sub_parameters_.clear(); }
  void SetSubParameters(std::vector<std::unique_ptr<FilterParameter>> parameters);

  // Whether it is one of another set's.
  bool IsSubParameter() const { return is_sub_parameter_; }

  // Whether it is this set or nested in it at any depth.
  bool Contains(const FilterParameter* parameter) const;

  // Takes over values and copies of the nested sets; filter type and active key stay.
  void CopyFrom(const FilterParameter& other);
  std::unique_ptr<FilterParameter> Clone() const;

 private:
  const int32_t filter_type_;
  int32_t active_key_ = 1000;
  std::map<int32_t, float> floats_;
  std::map<int32_t, std::string> strings_;
  std::map<int32_t, Buffer> buffers_;
  std::vector<std::unique_ptr<FilterParameter>> sub_parameters_;
  bool is_sub_parameter_ = false;
};

}  // namespace brisel_mobile_tamm::filtering::filterchain
