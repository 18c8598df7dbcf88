#include "filtering/filterchain/filter_chain.h"

#include <utility>

namespace brisel_mobile_tamm::filtering::filterchain {

void FilterChain::SetGeometry(const CropGeometry& geometry) {
  geometry_ = geometry;
  for (FilterChainNode& node : nodes_) WriteGeometry(geometry_, node.parameter.get());
}

void FilterChain::AddFilterParameter(std::unique_ptr<FilterParameter> parameter) {
  WriteGeometry(geometry_, parameter.get());
  nodes_.push_back({std::move(parameter)});
}

void FilterChain::Clear() {
  nodes_.clear();
  CropGeometry geometry;
  geometry.imageWidth = geometry_.imageWidth;
  geometry.imageHeight = geometry_.imageHeight;
  geometry_ = geometry;
}

void FilterChain::CopyFrom(const FilterChain& other) {
  std::vector<FilterChainNode> nodes;
  for (const FilterChainNode& node : other.nodes_) nodes.push_back({node.parameter->Clone()});
  nodes_ = std::move(nodes);
  geometry_ = other.geometry_;
}

std::unique_ptr<FilterChain> FilterChain::Clone() const {
  auto clone = std::make_unique<FilterChain>();
  clone->CopyFrom(*this);
  return clone;
}

}  // namespace brisel_mobile_tamm::filtering::filterchain
