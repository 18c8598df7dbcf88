#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/image/imgproc/conv_pyramid.h"
#include "base/image/imgproc/stretch.h"
#include "filtering/gradedit/filter_base2.h"

// The operations that the tone map of graduated edit is made of. All images have one channel.
namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph::filters {

// An image that is there already. It is never changed.
class ImageSourceFilter : public FilterBase2 {
 public:
  ImageSourceFilter(ViewRegistry* views, std::shared_ptr<PixelStorage> image)
      : FilterBase2(views, 0, true), image_(std::move(image)) {}
  std::string GetName() const override { return "ImageSourceFilter"; }

 protected:
  std::shared_ptr<PixelStorage> CreateOutput() const override { return image_; }
  bool Process(const TileWork&) const override { return true; }
  TileRect GetInputRect(int32_t, const TileRect& tile) const override { return tile; }

 private:
  const std::shared_ptr<PixelStorage> image_;
};

// Convolved with a bell of "radius" pixels, in one direction.
class BlurFilter : public FilterBase2 {
 public:
  enum Direction { kHorizontal = 0, kVertical = 1 };

  BlurFilter(ViewRegistry* views, bool keeps_output, int32_t tile_width, int32_t tile_height, Direction direction);
  std::string GetName() const override { return "BlurFilter"; }

 protected:
  std::shared_ptr<PixelStorage> CreateOutput() const override;
  bool Process(const TileWork& work) const override;
  TileRect GetInputRect(int32_t index, const TileRect& tile) const override;

 private:
  const Direction direction_;
};

namespace gradedit {

// A copy, as bytes or as floats from 0 to 1, with a margin of repeated edges.
class PrepareGrayscaleSourceFilter : public FilterBase2 {
 public:
  PrepareGrayscaleSourceFilter(ViewRegistry* views, bool keeps_output, int32_t tile_width, int32_t tile_height,
                               int32_t margin, bool as_float)
      : FilterBase2(views, 1, keeps_output, tile_width, tile_height), margin_(margin), as_float_(as_float) {}
  std::string GetName() const override { return "PrepareGrayscaleSourceFilter"; }

 protected:
  std::shared_ptr<PixelStorage> CreateOutput() const override;
  bool Process(const TileWork& work) const override;
  TileRect GetInputRect(int32_t, const TileRect& tile) const override { return tile; }

 private:
  const int32_t margin_;
  const bool as_float_;
};

// What to multiply each gradient with, so that strong contrasts get weaker.
class GradAttenuationFilter : public FilterBase2 {
 public:
  GradAttenuationFilter(ViewRegistry* views, bool keeps_output);
  std::string GetName() const override { return "GradAttenuationFilter"; }

 protected:
  std::shared_ptr<PixelStorage> CreateOutput() const override;
  bool Process(const TileWork& work) const override;
  TileRect GetInputRect(int32_t, const TileRect& tile) const override { return tile; }
};

// The second differences that the tone map shall have, negative, with a margin of 0. Inputs are the photo, the factors
// for its gradients and its blurred copy; the latter two may be smaller.
class SetupPoissonFilter : public FilterBase2 {
 public:
  SetupPoissonFilter(ViewRegistry* views, bool keeps_output, int32_t tile_width, int32_t tile_height, int32_t margin);
  std::string GetName() const override { return "SetupPoissonFilter"; }

 protected:
  std::shared_ptr<PixelStorage> CreateOutput() const override;
  bool Process(const TileWork& work) const override;
  TileRect GetInputRect(int32_t index, const TileRect& tile) const override;

 private:
  const int32_t margin_;
};

// The image that has those differences, but for a constant. The margin goes. It is only nearly right, and for each size
// of a photo wrong in its own way: a second input is a solution for another size, whose light this one then gets.
class SolvePoissonFilter : public FilterBase2 {
 public:
  SolvePoissonFilter(ViewRegistry* views, bool keeps_output, const base::image::imgproc::ConvPyrParams& params,
                     int32_t margin, int32_t input_count);
  std::string GetName() const override { return "SolvePoissonFilter"; }

 protected:
  std::shared_ptr<PixelStorage> CreateOutput() const override;
  bool Process(const TileWork& work) const override;
  TileRect GetInputRect(int32_t index, const TileRect&) const override;

 private:
  const base::image::imgproc::ConvPyrParams params_;
  const int32_t margin_;
};

// Stretched to bytes, near the photo in shadows and lights. Inputs are the solution, the photo and the solution whose
// levels decide what becomes black and white.
class AdjustBlackWhiteFilter : public FilterBase2 {
 public:
  AdjustBlackWhiteFilter(ViewRegistry* views, bool keeps_output);
  std::string GetName() const override { return "AdjustBlackWhiteFilter"; }

 protected:
  std::shared_ptr<PixelStorage> CreateOutput() const override;
  bool Process(const TileWork& work) const override;
  TileRect GetInputRect(int32_t index, const TileRect&) const override;

 private:
  // The levels of a solution are counted once, for all black and white points.
  mutable std::weak_ptr<const PixelStorage> counted_;
  mutable base::image::imgproc::StretchJob stretch_;
};

}  // namespace gradedit
}  // namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph::filters
