#pragma once

#include <memory>
#include <vector>

#include "base/image/imagedata_wrapper.h"
#include "filtering/filterchain/crop_geometry.h"
#include "filtering/filterchain/filter_parameter.h"

namespace brisel_mobile_tamm::filtering::filterchain {

struct FilterChainNode {
  std::unique_ptr<FilterParameter> parameter;
  std::unique_ptr<base::image::ImageDataWrapper> previewLayer = nullptr;  // the node's input made small, or none
};

// An ordered list of edits with the crop and straightening that apply to all of them.
class FilterChain {
 public:
  const CropGeometry& GetGeometry() const { return geometry_; }

  // Every parameter set of the chain carries the geometry in the keys 610 to 618.
  void SetGeometry(const CropGeometry& geometry);
  void AddFilterParameter(std::unique_ptr<FilterParameter> parameter);

  size_t size() const { return nodes_.size(); }
  bool empty() const { return nodes_.empty(); }
  FilterChainNode& node(size_t index) { return nodes_[index]; }
  const FilterChainNode& node(size_t index) const { return nodes_[index]; }
  const FilterParameter& parameter(size_t index) const { return *nodes_[index].parameter; }

  // Without edits and geometry; the size of the image stays.
  void Clear();

  // Takes over copies of all but the preview layers.
  void CopyFrom(const FilterChain& other);
  std::unique_ptr<FilterChain> Clone() const;

 private:
  std::vector<FilterChainNode> nodes_;
  CropGeometry geometry_;
};

}  // namespace brisel_mobile_tamm::filtering::filterchain
