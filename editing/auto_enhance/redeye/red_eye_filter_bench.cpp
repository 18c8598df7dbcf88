#include "editing/auto_enhance/redeye/red_eye_filter.h"

#include <benchmark/benchmark.h>

#include "editing/auto_enhance/halide/aligned_image_buffer.h"
#include "editing/auto_enhance/redeye/drawn_eye.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

// One face in a photo of 12 megapixels. The time should not grow with the photo, only with the boxes.
void RedEyes(benchmark::State& state) {
  constexpr int kWidth = 4000, kHeight = 3000, kMiddle = 1500;
  const int half_eye = state.range(0);
  AlignedImageBuffer original, photo;
  original.InitFromDimensions(kWidth, kHeight, 3, 1, 32);
  buffer_t& pixels = *original.buffer();
  brisel_editing_auto_enhance::RedeyeFilterInternalParams parameters;
  for (const int center : {1000, 3000}) {
    for (int y = 0; y < kHeight; ++y) {
      for (int x = center - 1000; x < center + 1000; ++x) {
        const redeye::Color color =
            redeye::DrawnEye(static_cast<float>(x - center) / half_eye, static_cast<float>(y - kMiddle) / half_eye,
                             redeye::kRedPupil, half_eye);
        uint8_t* pixel = pixels.host + x + y * pixels.stride[1];
        pixel[0] = color.red;
        pixel[pixels.stride[2]] = color.green;
        pixel[2 * pixels.stride[2]] = color.blue;
      }
    }
    auto* eye = parameters.add_parameters_per_redeye();
    eye->set_x_min(static_cast<float>(center - half_eye) / kWidth);
    eye->set_y_min(static_cast<float>(kMiddle - half_eye) / kHeight);
    eye->set_x_max(static_cast<float>(center + half_eye) / kWidth);
    eye->set_y_max(static_cast<float>(kMiddle + half_eye) / kHeight);
  }
  for (auto _ : state) {
    state.PauseTiming();
    photo.InitFromBuffer(&pixels);
    state.ResumeTiming();
    AutoEnhanceRedEyeFilter(photo.buffer(), parameters, photo.buffer());
  }
}
BENCHMARK(RedEyes)->Arg(60)->Arg(150)->Arg(400)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
