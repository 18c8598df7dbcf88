#include "filtering/filter/filter_registry.h"

#include "base/port/logging.h"
#include "filtering/filter/filters.h"

namespace brisel_mobile_tamm::filtering::filter {

const FilterRegistry& FilterRegistry::GetInstance() {
  static const FilterRegistry* registry = [] {
    auto* filled = new FilterRegistry;
    for (const auto& info :
         {EmptyFilterInfo, TuneImageFilterInfo, DetailsFilterInfo, DramaFilterInfo, BWFilterInfo, FilmBaseFilterInfo,
          VintageFilterInfo, RetroFilterInfo, FixedFrameFilterInfo, CenterFocusFilterInfo, TiltAndShiftFilterInfo,
          GradEditFilterInfo, TolvarFilterInfo, CropFilterInfo, AutoEnhanceFilterInfo}) {
      filled->RegisterFilterInfo(info());
    }
    return filled;
  }();
  return *registry;
}

bool FilterRegistry::RegisterFilterInfo(FilterInfo info) {
  const int32_t type = info.descriptor.GetFilterType();
  CHECK_AS(sub_descriptors_.count(type) == 0, "parameter_map_.count(filter_id) == 0");
  if (HasFilter(type)) return false;
  for (FilterParameterDescriptor& descriptor : info.subDescriptors) RegisterSubFilterInfo(std::move(descriptor));
  info.subDescriptors.clear();
  infos_.emplace(type, std::move(info));
  return true;
}

void FilterRegistry::RegisterSubFilterInfo(FilterParameterDescriptor descriptor) {
  const int32_t type = descriptor.GetFilterType();
  CHECK_AS(sub_descriptors_.count(type) == 0, "parameter_map_.count(p->filter_type()) == 0");
  CHECK_AS(infos_.count(type) == 0, "map_.count(p->filter_type()) == 0");
  sub_descriptors_.emplace(type, std::move(descriptor));
}

const FilterInfo* FilterRegistry::GetFilterInfo(int32_t type) const {
  auto info = infos_.find(type);
  return info == infos_.end() ? nullptr : &info->second;
}

const FilterParameterDescriptor* FilterRegistry::GetDescriptor(int32_t type) const {
  if (const FilterInfo* info = GetFilterInfo(type)) return &info->descriptor;
  auto descriptor = sub_descriptors_.find(type);
  return descriptor == sub_descriptors_.end() ? nullptr : &descriptor->second;
}

std::unique_ptr<EmptyFilter> FilterRegistry::CreateFilterWithParams(int32_t type, const FilterParams& params) const {
  const FilterInfo* info = GetFilterInfo(type);
  if (!info) {
    LOG(ERROR) << "Unknown filter type " << type;
    return nullptr;
  }
  std::unique_ptr<EmptyFilter> filter = info->create(params);
  filter->SetupShaderProgram();
  return filter;
}

bool FilterRegistry::ActivatePreset(int32_t type, FilterParameter* parameter, int32_t key, int32_t preset) const {
  const FilterInfo* info = GetFilterInfo(type);
  if (!info) return false;
  if (info->activatePreset) info->activatePreset(parameter, key, preset);
  return true;
}

}  // namespace brisel_mobile_tamm::filtering::filter
