#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "filtering/filter/empty_filter.h"
#include "filtering/filter/filter_info.h"

namespace brisel_mobile_tamm::filtering::filter {

// The filter types by their number.
class FilterRegistry {
 public:
  // Holds every filter type of the library, from the first use on.
  static const FilterRegistry& GetInstance();

  // False, and nothing changes, when the type is already there.
  bool RegisterFilterInfo(FilterInfo info);

  // For a type that exists only inside another. One that is already there ends the process.
  void RegisterSubFilterInfo(FilterParameterDescriptor descriptor);

  bool HasFilter(int32_t type) const { return infos_.count(type) != 0; }
  const FilterInfo* GetFilterInfo(int32_t type) const;

  // Also of types that exist only inside another.
  const FilterParameterDescriptor* GetDescriptor(int32_t type) const;

  // Ready to be prepared; none when the type is unknown.
  std::unique_ptr<EmptyFilter> CreateFilterWithParams(int32_t type, const FilterParams& params) const;
  std::unique_ptr<EmptyFilter> CreateFilter(int32_t type, ApplicationIF* application, bool external_texture) const {
    return CreateFilterWithParams(type, {false, application, external_texture});
  }
  std::unique_ptr<EmptyFilter> CreateOffscreenFilter(int32_t type, ApplicationIF* application) const {
    return CreateFilterWithParams(type, {true, application, false});
  }

  bool ActivatePreset(int32_t type, FilterParameter* parameter, int32_t key, int32_t preset) const;

 private:
  std::map<int32_t, FilterInfo> infos_;
  std::map<int32_t, FilterParameterDescriptor> sub_descriptors_;
};

}  // namespace brisel_mobile_tamm::filtering::filter
