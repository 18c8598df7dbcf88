/*
 * Times the softening of one drawn portrait at a strength of 0.5, and beside it OpenCV's domain
 * transform on a photo region as a yardstick. Portrait, statistics and output buffer are made
 * before the loop, so they are not timed.
 */
#include "editing/auto_enhance/halide/auto_enhance_skin_softener.h"

#include <benchmark/benchmark.h>

#include <opencv2/ximgproc/edge_filter.hpp>

#include "editing/auto_enhance/halide/bench_portrait.h"
#include "editing/filters/halide/face_skin_color_util.h"
#include "pipelines/bench_photo.h"

namespace brisel_editing_auto_enhance_halide {
namespace {

constexpr int kFaceWidth = 1000;

void SkinSoftener(benchmark::State& state) {
  DrawnPortrait& portrait = Portrait(kFaceWidth);
  UseThreads(state);
  AlignedImageBuffer softened;
  softened.InitFromBuffer(portrait.buffer());
  Faces faces;
  *faces.Add() = portrait.FaceParams();
  brisel_editing_auto_enhance::SkinColorAnalysisResults skin;
  ComputeFaceSkinColor(portrait.buffer(), faces, &skin);
  for (auto _ : state) {
    if (!SkinSoftenerAllFaces(portrait.buffer(), faces, skin, 0.5f, softened.buffer())) state.SkipWithError("failed");
  }
}
BENCHMARK(SkinSoftener)->Apply(OneThreadAndAll);

// Nearly all of the time goes into smoothing the region of the face twice. This is that alone, by the same algorithm.
void SkinSoftener_OpenCV(benchmark::State& state) {
  UseThreads(state);
  const cv::Mat region = PhotoForOpenCv()(cv::Rect(0, 0, 2.3 * kFaceWidth, 3 * kFaceWidth));
  cv::Mat smoothed;
  for (auto _ : state) {
    // The variances for a face 1000 wide: 2 * 1000 * 3 / 256 is cut to 23, and 2 * 23 - 1 = 45.
    // The range sigma of 1.1 is scaled to pixel values up to 255.
    for (const float variance : {23.0f, 45.0f}) {
      cv::ximgproc::dtFilter(region, region, smoothed, std::sqrt(variance), 1.1 * 255, cv::ximgproc::DTF_RF, 3);
    }
  }
}
BENCHMARK(SkinSoftener_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
