#include <HalideRuntime.h>
#include <benchmark/benchmark.h>

#include "base/opengles2/gl_testing.h"
#include "base/port/system.h"
#include "base/thread/worker_thread_pool.h"
#include "editing/auto_enhance/halide/auto_enhance.h"
#include "editing/auto_enhance/halide/drawn_portrait_testing.h"
#include "editing/face_detection/host_models_testing.h"
#include "filtering/filter/auto_enhance_cpu_job.h"
#include "filtering/filter/fake_application_if.h"
#include "filtering/filter/filter_registry.h"
#include "filtering/filter_type.h"
#include "filtering/parameter_keys.h"

// What people wait for after they have tapped on a filter, by its type: from a fresh start to the whole effect, with a
// photo of 12 megapixels, a preview of 1440 x 1080 and 4 cores. The drawing is left out: it is quick on a phone's GPU.
namespace brisel_mobile_tamm::filtering::filterchain {
namespace {

using base::image::ImageDataWrapper;
using Image = filter::ApplicationIF::Image;

constexpr int kWidth = 4000, kHeight = 3000, kPreviewWidth = 1440, kPreviewHeight = 1080, kCores = 4;

// Clouds above a wood.
Image Landscape() {
  auto photo = std::make_unique<ImageDataWrapper>(kWidth, kHeight);
  for (int y = 0; y < kHeight; ++y) {
    for (int x = 0; x < kWidth; ++x) {
      const bool is_wood = y > kHeight / 2 + 200 * std::sin(x * 0.002f);
      float rough = 0;
      for (int size = 1024; size > 4; size /= 2) {
        rough += (is_wood ? 0.1f : size / 1024.0f) * std::sin(6 * x / size + 2 * std::sin(9.0f * y / size + size));
      }
      const float colour[] = {is_wood ? 70.0f : 150.0f, is_wood ? 90.0f : 180.0f, is_wood ? 40.0f : 220.0f};
      uint8_t* const pixel = photo->PixelPointer(x, y);
      for (int c = 0; c < 3; ++c) pixel[c] = std::clamp(colour[c] + 60 * rough + (x * 37 + y * 101) % 7, 0.0f, 255.0f);
      pixel[3] = 255;
    }
  }
  return photo;
}

Image Portrait() {
  using namespace brisel_editing_auto_enhance_halide;
  DrawnPortrait portrait(kWidth, kHeight, 2000, 1500, 600);
  auto photo = std::make_unique<ImageDataWrapper>(kWidth, kHeight);
  for (int y = 0; y < kHeight; ++y) {
    for (int x = 0; x < kWidth; ++x) {
      uint8_t* const pixel = photo->PixelPointer(x, y);
      for (int c = 0; c < 3; ++c) pixel[c] = PixelAt(*portrait.buffer(), x, y, c);
      pixel[3] = 255;
    }
  }
  return photo;
}

// Has every picture at hand once it was asked for: what a host takes to draw, scale or decode them is not our time.
class QuickHost : public filter::HostWithPictures {
 public:
  explicit QuickHost(Image photo) : HostWithPictures(std::move(photo)) {
    const auto models = brisel_editing_face_detection::HostModels();
    for (const auto& [name, module] : filter::kFaceModels) raw_resources[name] = models[module];
  }

  Image GetScaledSrcImage(int width, int height, int32_t type) override {
    if (width == -1) return Copy(*source, type);
    return AtHand(std::to_string(width) + " x " + std::to_string(height), type,
                  [&] { return base::image::ScaleImageDown(*source, width, height); });
  }
  Image GetPreviewSrcImage(int, int, int32_t type) override {
    return GetScaledSrcImage(kPreviewWidth, kPreviewHeight, type);
  }
  Image LoadBitmapResource(const std::string& name, int32_t type) override {
    return AtHand(name, type,
                  [&] { return HostWithPictures::LoadBitmapResource(name, base::image::ImageDataType_RGBA8); });
  }
  Image CreateAutorotatedTexture(const std::string& name, int32_t type, int32_t, float) override {
    return AtHand(name, type, [&] { return base::image::ScaleImageDown(*source, 1024, 1024); });
  }

 private:
  static Image Copy(const ImageDataWrapper& image, int32_t type) {
    return base::image::ConvertPixels(image.data(), image.width(), image.height(), image.stride(), type);
  }

  Image AtHand(const std::string& name, int32_t type, const std::function<Image()>& draw) {
    std::lock_guard<std::mutex> lock(mutex_);
    Image& picture = pictures_[name];
    if (!picture) picture = draw();
    return Copy(*picture, type);
  }

  std::mutex mutex_;
  std::map<std::string, Image> pictures_;
};

std::unique_ptr<FilterParameter> EditOf(int32_t type) {
  const auto& registry = filter::FilterRegistry::GetInstance();
  auto edit = registry.GetDescriptor(type)->CreateDefaultParameter();
  if (type == FilterType::kAutoEnhance) edit->SetParameterInt(kStrength, 1);
  if (type == FilterType::kControlPoints) {
    edit->AddSubParameter(registry.GetDescriptor(FilterType::kControlPoint)->CreateDefaultParameter());
  }
  return edit;
}

// A filter in the host's GL context, as an app shows it.
class Screen {
 public:
  Screen(int32_t type, filter::ApplicationIF* host) : type_(type), host_(host), edit_(EditOf(type)) {
    base::SetCpuCountForTesting(kCores);
    halide_shutdown_thread_pool();  // it never shrinks
    halide_set_num_threads(kCores);
    brisel_editing_auto_enhance_halide::AutoEnhance::StaticInitialize();
    context_.hundredPercentWidth = kWidth, context_.hundredPercentHeight = kHeight;
    context_.scaledWidth = context_.previewWidth = kPreviewWidth;
    context_.scaledHeight = context_.previewHeight = kPreviewHeight;
  }
  ~Screen() {
    filter_.reset();
    brisel_editing_auto_enhance_halide::AutoEnhance::StaticFinalize();
    base::thread::ShutDownWorkerThreadPool();
    base::SetCpuCountForTesting(0);
  }

  // Waits for all that the filter computes.
  void ShowEffect() {
    filter_.reset();
    filter_ = filter::FilterRegistry::GetInstance().CreateFilter(type_, host_, false);
    filter_->PrepareOffscreen(*edit_, context_);
  }

  void PrepareFrame() { filter_->PrepareOnscreen(*edit_, context_); }

 private:
  const int32_t type_;
  filter::ApplicationIF* const host_;
  const std::unique_ptr<FilterParameter> edit_;
  const base::opengles2::GlForTesting gl_;
  const filter::ScopedRenderScaleMode mode_{filter::kRenderScalePreview};
  filter::RenderContext context_;
  std::unique_ptr<filter::EmptyFilter> filter_;
};

filter::ApplicationIF* HostOfLandscape() {
  static auto* const host = new QuickHost(Landscape());
  return host;
}

void ShowEffect(benchmark::State& state) {
  Screen screen(state.range(0), HostOfLandscape());
  for (auto _ : state) screen.ShowEffect();
}

void ShowEffectOnFaces(benchmark::State& state) {
  static auto* const host = new QuickHost(Portrait());
  Screen screen(state.range(0), host);
  for (auto _ : state) screen.ShowEffect();
}

// What each further frame costs.
void PrepareFrame(benchmark::State& state) {
  Screen screen(state.range(0), HostOfLandscape());
  screen.ShowEffect();
  for (auto _ : state) screen.PrepareFrame();
}

void EveryType(benchmark::internal::Benchmark* benchmark) {
  for (int type = 1; type <= 1000; ++type) {
    if (filter::FilterRegistry::GetInstance().HasFilter(type)) benchmark->Arg(type);
  }
}
BENCHMARK(ShowEffect)->Apply(EveryType)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(ShowEffectOnFaces)->Arg(FilterType::kAutoEnhance)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(PrepareFrame)->Apply(EveryType)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filterchain
