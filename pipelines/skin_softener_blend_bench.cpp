/*
 * Times the skin blend and two weighted sums in OpenCV on the same photo, with the same thread
 * settings.
 */
#include "pipelines/skin_softener_blend.h"

#include "pipelines/bench_photo.h"

namespace {

void SoftenSkin(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> mask(kWidth, kHeight), output(kWidth, kHeight, 3);
  // Wraps around after 255, so that the weights vary from pixel to pixel.
  for (size_t i = 0; i < mask.elements.size(); ++i) mask.elements[i] = i;
  for (auto _ : state) skin_softener_blend(&Photo(), &Photo(), &Photo(), &mask, 0.3f, 1, &output);
}
// The two steps without a mask.
void SoftenSkin_OpenCV(benchmark::State& state) {
  UseThreads(state);
  // Kept outside the loop, so that OpenCV allocates them only in the first round.
  cv::Mat finely, output;
  for (auto _ : state) {
    cv::addWeighted(PhotoForOpenCv(), 0.4, PhotoForOpenCv(), 0.6, 0, finely);
    cv::addWeighted(finely, 0.7, PhotoForOpenCv(), 0.3, 0, output);
  }
}
BENCHMARK(SoftenSkin)->Apply(OneThreadAndAll);
BENCHMARK(SoftenSkin_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
