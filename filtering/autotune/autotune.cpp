#include "filtering/autotune/autotune.h"

#include <algorithm>
#include <cmath>

#include "base/image/histogram.h"
#include "base/port/logging.h"

namespace brisel_mobile_tamm::filtering::autotune {

std::array<float, 8> AutoTune(const base::image::ImageDataWrapper& image) {
  const base::image::ImageHistogram histogram = base::image::ComputeImageHistogram(image);
  const int64_t npixels = int64_t{image.width()} * image.height();
  const float pixels = npixels;
  const float few = 0.01f * pixels;

  // The luminance below and above which few pixels lie.
  float low = 0, high = -1;
  float mean_red = 0, mean_green = 0, mean_blue = 0;
  float shadows = 0, midtones = 0, highlights = 0;
  float luminance_sum = 0;
  int64_t red_sum = 0, green_sum = 0, blue_sum = 0;
  for (int i = 0; i < 256; ++i) {
    const float x = i * 0.003921569f;
    const float red = histogram.red[i], green = histogram.green[i], blue = histogram.blue[i];
    const float luminance = 0.299f * red + 0.587f * green + 0.114f * blue;
    luminance_sum += luminance;
    red_sum += histogram.red[i], green_sum += histogram.green[i], blue_sum += histogram.blue[i];
    if (luminance_sum > few && luminance_sum - luminance < few) low = x;
    if (high < 0 && pixels - luminance_sum <= few) high = x;
    mean_red += x * red;
    mean_green += x * green;
    mean_blue += x * blue;
    shadows += 2.267f * luminance * std::exp(-4 * x * x);
    midtones += 1.339f * luminance * std::exp(-4 * (x - 0.5f) * (x - 0.5f));
    highlights += 2.267f * luminance * std::exp(-4 * (1 - x) * (1 - x));
  }
  CHECK(red_sum == npixels);
  CHECK(green_sum == npixels);
  CHECK(blue_sum == npixels);
  mean_red /= pixels;
  mean_green /= pixels;
  mean_blue /= pixels;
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
