#include "pipelines/structure_mask.h"

#include <opencv2/imgproc.hpp>

#include "pipelines/bench_photo.h"
#include "pipelines/gabor_kernels.h"

namespace {

constexpr int kGridWidth = 400, kGridHeight = 300;

void StructureMask(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> face_mask(kWidth, kHeight), output(kWidth, kHeight);
  for (auto _ : state) structure_mask(&face_mask, &Photo(), kGridHeight, kGridWidth, &output);
}

void StructureMask_OpenCV(benchmark::State& state) {
  UseThreads(state);
  cv::Mat small, grey, signal, even, odd, mean, output;
  for (auto _ : state) {
    cv::resize(PhotoForOpenCv(), small, {kGridWidth, kGridHeight});
    cv::cvtColor(small, grey, cv::COLOR_RGB2GRAY);
    grey.convertTo(signal, CV_32F, 2 / 255.0, -1);
    cv::Mat strongest(signal.size(), CV_32F, cv::Scalar(0));
    for (const GaborKernels& kernels : kGaborKernels) {
      for (const bool along_rows : {true, false}) {
        const auto filter = [&](const std::vector<float>& wave, cv::Mat* response) {
          const std::vector<float>&row = along_rows ? wave : kernels.gaussian,
                &column = along_rows ? kernels.gaussian : wave;
          cv::sepFilter2D(signal, *response, CV_32F, row, column, {-1, -1}, 0, cv::BORDER_REPLICATE);
        };
        filter(kernels.even, &even);
        filter(kernels.odd, &odd);
        cv::multiply(even, even, even);
        cv::accumulateSquare(odd, even);
        cv::max(strongest, even, strongest);
      }
    }
    cv::blur(strongest, mean, {15, 15});
    mean.convertTo(grey, CV_8U, 465000);
    cv::resize(grey, output, {kWidth, kHeight});
  }
}
BENCHMARK(StructureMask)->Apply(OneThreadAndAll);
BENCHMARK(StructureMask_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
