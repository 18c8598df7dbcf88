#include "pipelines/lut_filter.h"

#include "pipelines/bench_photo.h"

namespace {

Picture<uint8_t> Table() {
  Picture<uint8_t> table(256);
  for (int i = 0; i < 256; ++i) table(i) = 255 - i;
  return table;
}

void LutFilter(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> table = Table(), output(kWidth, kHeight, 3);
  for (auto _ : state) lut_filter(&Photo(), &table, 1, &output);
}
void LutFilter_OpenCV(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> table = Table();
  cv::Mat output;
  for (auto _ : state) cv::LUT(PhotoForOpenCv(), cv::Mat(1, 256, CV_8U, table.host), output);
}
BENCHMARK(LutFilter)->Apply(OneThreadAndAll);
BENCHMARK(LutFilter_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
