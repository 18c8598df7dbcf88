#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/application_if.h"
#include "base/image/pixel_rect.h"
#include "filtering/filter_type.h"
#include "filtering/filterchain/crop_geometry.h"
#include "filtering/filterchain/filter_parameter_descriptor.h"
#include "filtering/parameter_keys.h"

namespace brisel_mobile_tamm::filtering::filter {

class EmptyFilter;
using filterchain::FilterParameter;
using filterchain::FilterParameterDescriptor;

// What a filter is created with.
struct FilterParams {
  bool offscreen = false;
  ApplicationIF* applicationIF = nullptr;
  bool externalTexture = false;  // the on-screen source comes from a camera or a video
};

// How a filter wants to be fed in a chain.
struct FilterFlags {
  bool needsImageData = false;       // reads the image on the CPU
  bool needsPreviewImage = false;    // reads a small preview of its input on the CPU
  bool needsPreviewTexture = false;  // draws with that preview
  int32_t tileBorder = 0;            // pixels around each tile that it draws with
  bool rendersWholeImage = false;    // takes the image at once, never tile by tile
  bool keepsSourceCopy = false;      // gets what the edit before it began with, through LoadParameterBitmap

  bool NeedsPreview() const { return needsPreviewImage || needsPreviewTexture; }
};

// A filter's own way to map its parameters to a crop of the picture and back. No filter has one and nobody asks for it,
// since filtering/transforms knows the places of them all.
struct TransformInfo {
  using Function = std::unique_ptr<FilterParameter> (*)(const filterchain::CropGeometry&, const FilterParameter&);

  Function forward = nullptr, inverse = nullptr;
};

// All that the engine knows of a filter type before it creates one.
struct FilterInfo {
  using CreateFunction = std::unique_ptr<EmptyFilter> (*)(const FilterParams&);
  using PresetFunction = void (*)(FilterParameter* parameter, int32_t key, int32_t preset);
  using ResultRectFunction = base::image::PixelRect (*)(const FilterParameter& parameter, int width, int height);

  CreateFunction create;
  FilterFlags flags;
  FilterParameterDescriptor descriptor;
  PresetFunction activatePreset = nullptr;
  std::vector<FilterParameterDescriptor> subDescriptors = {};  // of types that exist only inside this one
  ResultRectFunction resultRect = nullptr;                     // what a chain keeps of the drawn picture; all if none
  TransformInfo transformInfo = {};
};

template <class Filter>
FilterInfo::CreateFunction MakeCreateFunction() {
  return [](const FilterParams& params) -> std::unique_ptr<EmptyFilter> { return std::make_unique<Filter>(params); };
}

}  // namespace brisel_mobile_tamm::filtering::filter
