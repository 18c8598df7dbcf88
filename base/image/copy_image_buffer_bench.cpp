#include "base/image/copy_image_buffer.h"

#include "pipelines/bench_photo.h"

// Between the host's bitmaps, pixel by pixel with alpha, and the pictures that pipelines take. Both must copy the
// photo: memory is quicker with zeros.
namespace brisel_mobile_tamm::base::image {
namespace {

Picture<uint8_t> Bitmap() {
  Picture<uint8_t> bitmap(kWidth, kHeight, 4);
  bitmap.stride[0] = 4;
  bitmap.stride[1] = 4 * kWidth;
  bitmap.stride[2] = 1;
  CopyImageBuffer(&Photo(), &bitmap);
  return bitmap;
}

cv::Mat BitmapForOpenCv() { return cv::Mat(kHeight, kWidth, CV_8UC4, Bitmap().host).clone(); }

void FromBitmap(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> bitmap = Bitmap(), output(kWidth, kHeight, 3);
  for (auto _ : state) CopyImageBuffer(&bitmap, &output);
}
void FromBitmap_OpenCV(benchmark::State& state) {
  UseThreads(state);
  const cv::Mat bitmap = BitmapForOpenCv();
  cv::Mat planes[4];
  for (auto _ : state) cv::split(bitmap, planes);
}
BENCHMARK(FromBitmap)->Apply(OneThreadAndAll);
BENCHMARK(FromBitmap_OpenCV)->Apply(OneThreadAndAll);

void ToBitmap(benchmark::State& state) {
  UseThreads(state);
  Picture<uint8_t> bitmap = Bitmap();
  for (auto _ : state) CopyImageBuffer(&Photo(), &bitmap);
}
void ToBitmap_OpenCV(benchmark::State& state) {
  UseThreads(state);
  cv::Mat planes[4], bitmap;
  cv::split(BitmapForOpenCv(), planes);
  for (auto _ : state) cv::merge(planes, 4, bitmap);
}
BENCHMARK(ToBitmap)->Apply(OneThreadAndAll);
BENCHMARK(ToBitmap_OpenCV)->Apply(OneThreadAndAll);

}  // namespace
}  // namespace brisel_mobile_tamm::base::image
