#include "filtering/autotune/autotune.h"

#include <algorithm>
#include <cmath>

#include "base/image/histogram.h"

namespace brisel_mobile_tamm::filtering::autotune {

std::array<float, 8> AutoTune(const base::image::ImageDataWrapper& image) {
  const base::image::ImageHistogram histogram = base::image::ComputeImageHistogram(image);
  const float pixels = static_cast<float>(image.width()) * image.height();
  const float few = 0.01f * pixels;

  // The luminance below and above which few pixels lie.
  float low = 0, high = -1;
  float mean_red = 0, mean_green = 0, mean_blue = 0;
  float shadows = 0, midtones = 0, highlights = 0;
  float luminance_sum = 0;
  for (int i = 0; i < 256; ++i) {
    const float x = i * 0.003921569f;
    const float red = histogram.red[i], green = histogram.green[i], blue = histogram.blue[i];
    const float luminance = 0.299f * red + 0.587f * green + 0.114f * blue;
    luminance_sum += luminance;
    if (luminance_sum > few && luminance_sum - luminance < few) low = x;
    if (high < 0 && pixels - luminance_sum <= few) high = x;
    mean_red += x * red / pixels;
    mean_green += x * green / pixels;
    mean_blue += x * blue / pixels;
    shadows += 2.267f * luminance * std::exp(-4 * x * x);
    midtones += 1.339f * luminance * std::exp(-4 * (x - 0.5f) * (x - 0.5f));
    highlights += 2.267f * luminance * std::exp(-4 * (1 - x) * (1 - x));
  }
  shadows /= luminance_sum;
  midtones /= luminance_sum;
  highlights /= luminance_sum;

  const float contrast = std::clamp(-std::log(high - low), 0.0f, 0.5f);
  return {1 - low - high,
          contrast,
          0,
          0.5f * contrast,
          std::clamp(shadows - highlights - 0.5f * midtones, 0.0f, 0.5f),
          0.225f * (1.5f * mean_blue - mean_red - 0.2f * mean_green),
          0,
          std::clamp(0.5f * midtones + shadows - highlights, -0.5f, 0.0f)};
}

}  // namespace brisel_mobile_tamm::filtering::autotune
