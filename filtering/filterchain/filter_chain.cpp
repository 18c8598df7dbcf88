#include "filtering/filterchain/filter_chain.h"

namespace brisel_mobile_tamm::filtering::filterchain {

void FilterChain::SetGeometry(const CropGeometry& geometry) {
  geometry_ = geometry;
  for (FilterChainNode& node : nodes_) WriteGeometry(geometry_, node.parameter.get());
}

void FilterChain::AddFilterParameter(std::unique_ptr<FilterParameter> parameter) {
  WriteGeometry(geometry_, parameter.get());
  nodes_.push_back({std::move(parameter)});
}

std::unique_ptr<FilterChain> FilterChain::Clone() const {
  auto clone = std::make_unique<FilterChain>();
  clone->geometry_ = geometry_;
  for (const FilterChainNode& node : nodes_) clone->nodes_.push_back({node.parameter->Clone()});
  return clone;
}

}  // namespace brisel_mobile_tamm::filtering::filterchain
