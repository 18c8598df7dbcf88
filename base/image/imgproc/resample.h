#pragma once

#include <cstdint>

#include "base/image/imgproc/matrix_mn.h"
#include "base/image/imgproc/pixel_storage.h"
#include "base/thread/bands.h"

namespace brisel_mobile_tamm::base::image::imgproc {

enum class ResampleMode { kBilinear = 0, kNearest = 1 };

// What becomes of the fourth channel.
enum class AlphaMode { kResampled = 0, kOpaque = 1, kUntouched = 2 };

// Pixel (x, y) of the destination comes from (x / scale_x, y / scale_y) of the source: their first pixels lie on each
// other. The rectangles tell which part of either the regions hold; pixels around the source's region count, too, as
// far as there are any. Scales of 0 are those of the rectangles. A destination without data is allocated. All answer
// false, and log why, when sizes don't fit or memory is lacking.
bool ResamplePixelStorage(const PixelStorage& source, PixelStorage* destination, const PixelRect& source_rect,
                          const PixelRect& destination_rect, double scale_x = 0, double scale_y = 0,
                          ResampleMode mode = ResampleMode::kBilinear, AlphaMode alpha = AlphaMode::kResampled);

// Everything that ResamplePixelStorage() reads for a rectangle of the destination, and the scales for it.
struct ScaledSource {
  PixelRect rect;
  double scale_x, scale_y;
};
ScaledSource SourceRectForScaledRect(const PixelRect& destination_rect, int32_t source_width, int32_t source_height,
                                     int32_t destination_width, int32_t destination_height);

// The whole region to another size.
bool ResizePixelStorage(const PixelStorage& source, PixelStorage* destination, int32_t width, int32_t height,
                        ResampleMode mode = ResampleMode::kBilinear, AlphaMode alpha = AlphaMode::kResampled,
                        const thread::Parallel& parallel = {});
// To half the width and height, after a blur with n taps if that is 2 or more.
bool HalvePixelStorage(const PixelStorage& source, int32_t n, PixelStorage* destination,
                       const thread::Parallel& parallel = {});
// Halves as often as possible before the last step, so that nothing is skipped.
bool DownscalePixelStorage(const PixelStorage& source, int32_t width, int32_t height, int32_t n,
                           PixelStorage* destination, const thread::Parallel& parallel = {});

// The border comes on top of the size, and belongs to the region of the destination.
bool ResizeMatrix(const MatrixMN& source, MatrixMN* destination, int32_t columns, int32_t rows, ResampleMode mode,
                  const Border& border = {});

enum class UpsampleMode { kZeros = 0, kNearest = 1, kBilinear = 2 };  // kZeros: between elements that lie two apart
bool UpsampleMatrix(const MatrixMN& source, MatrixMN* destination, int32_t columns, int32_t rows, UpsampleMode mode,
                    const Border& border = {});

enum class DownsampleMode { kEverySecond = 0, kBilinear = 1 };
bool DownsampleMatrix(const MatrixMN& source, MatrixMN* destination, DownsampleMode mode, const Border& border = {});

}  // namespace brisel_mobile_tamm::base::image::imgproc
