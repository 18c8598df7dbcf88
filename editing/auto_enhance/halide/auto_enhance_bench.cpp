#include "editing/auto_enhance/halide/auto_enhance.h"

#include <opencv2/imgproc.hpp>

#include "brisel/editing/filters/protos/edit_list.pb.h"
#include "editing/auto_enhance/halide/stored_params.h"
#include "pipelines/bench_photo.h"

// A photo's whole way through the stages, beside the same kinds of edits made with OpenCV.
namespace brisel_editing_auto_enhance_halide {
namespace {

brisel_editing_filters::EditList StoredEdits() {
  AutoEnhancePipelineParams params;
  params.brightness = 0.1f;
  params.contrast = 0.2f;
  params.saturation = 0.1f;
  params.structure_strength = 0.3f;
  params.fill_light_strength = 0.3f;
  params.warmth_strength = 0.1f;
  params.selective_color_pop_strength = 0.3f;
  params.hsv_params = {0, 1.5f, 1, -120, 0.08f, 0.25f, 7, 0, 1.5f, 1, 90, 0.08f, 0.25f, 7};
  params.center_x = params.center_y = 0.5f;
  params.diameter = 1.2f;
  params.vignette_value = -0.5f;
  brisel_editing_filters::EditList edits;
  StoreEstimate(params, kWidth, kHeight, &edits);
  edits.mutable_edit_list_data()->mutable_auto_enhance_data();
  return edits;
}

void ApplyStoredEdits(benchmark::State& state) {
  UseThreads(state);
  AutoEnhance engine;
  engine.MergeEditList(StoredEdits());
  engine.SetInputImage(Photo());
  Picture<uint8_t> output(kWidth, kHeight, 3);
  for (auto _ : state) {
    if (!engine.Apply(&output)) state.SkipWithError("Apply failed");
  }
}

// A tone curve, local contrast, more saturation, darker corners.
void ApplyStoredEdits_OpenCV(benchmark::State& state) {
  UseThreads(state);
  cv::Mat curve(1, 256, CV_8U), corners(kHeight, kWidth, CV_32FC3), image, planes[3];
  for (int i = 0; i < 256; ++i) curve.at<uint8_t>(i) = std::min(i + 10, 255);
  for (int y = 0; y < kHeight; ++y) {
    for (int x = 0; x < kWidth; ++x) {
      const float distance = std::hypot(x - kWidth / 2, y - kHeight / 2) / kWidth;
      corners.at<cv::Vec3f>(y, x) = cv::Vec3f::all(1 - distance * distance);
    }
  }
  const auto clahe = cv::createCLAHE(2);
  for (auto _ : state) {
    cv::LUT(PhotoForOpenCv(), curve, image);
    cv::cvtColor(image, image, cv::COLOR_RGB2YCrCb);
    cv::split(image, planes);
    clahe->apply(planes[0], planes[0]);
    cv::merge(planes, 3, image);
    cv::cvtColor(image, image, cv::COLOR_YCrCb2RGB);
    cv::cvtColor(image, image, cv::COLOR_RGB2HSV);
    cv::multiply(image, cv::Scalar(1, 1.2, 1), image);
    cv::cvtColor(image, image, cv::COLOR_HSV2RGB);
    cv::multiply(image, corners, image, 1, CV_8U);
  }
}
BENCHMARK(ApplyStoredEdits)->Apply(OneThreadAndAll);
BENCHMARK(ApplyStoredEdits_OpenCV)->Apply(OneThreadAndAll);

void EstimateAndApply(benchmark::State& state) {
  UseThreads(state);
  AutoEnhance::StaticInitialize();
  Picture<uint8_t> output(kWidth, kHeight, 3);
  for (auto _ : state) {
    AutoEnhance engine;
    engine.SetInputImage(Photo());
    if (!engine.EstimateParamsAndApply(&output, true)) state.SkipWithError("EstimateParamsAndApply failed");
  }
  AutoEnhance::StaticFinalize();
}
BENCHMARK(EstimateAndApply)->Apply(OneThreadAndAll);

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
