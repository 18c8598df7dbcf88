#include "filtering/filterchain/filter_chain_renderer.h"

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include "base/opengles2/gl_testing.h"
#include "base/thread/worker_thread_pool.h"
#include "filtering/filter/fake_application_if.h"
#include "filtering/filter/filter_registry.h"

namespace brisel_mobile_tamm::filtering::filterchain {
namespace {

using base::image::ImageDataWrapper;
using namespace base::opengles2;

std::unique_ptr<ImageDataWrapper> Photo(int width, int height) {
  auto photo = std::make_unique<ImageDataWrapper>(width, height);
  const Pixels pixels = NoisePixels(width * height * 4);
  std::copy(pixels.begin(), pixels.end(), photo->data());
  return photo;
}

// 12 megapixels through the filter that changes nothing, a new context each time.
void RenderChain(benchmark::State& state) {
  GlForTesting host;
  filter::FakeApplicationIF application;
  FilterChain chain;
  chain.AddFilterParameter(std::make_unique<FilterParameter>(1));
  const auto photo = Photo(4000, 3000);
  for (auto _ : state) FilterChainRenderer(&application).Render(chain, 3, photo.get());
}

// The least that GL can do it with: the same tiles uploaded, drawn and read back.
void RenderChain_GL(benchmark::State& state) {
  GlForTesting host;
  const auto photo = Photo(4000, 3000);
  for (auto _ : state) {
    const ScopedContextRestorer restorer;
    const auto context = Context::Create();
    filter::EmptyFilter filter({true, nullptr, false});
    filter.SetupShaderProgram();
    OffscreenRendererTexture target;
    for (const filter::TileInfo& tile : ComputeTiles(photo->width(), photo->height())) {
      glPixelStorei(GL_UNPACK_ROW_LENGTH, photo->width());
      glPixelStorei(GL_PACK_ROW_LENGTH, photo->width());
      filter::TileInfo source = tile;
      source.sourceTexture = CreateTextureFromPixels(tile.width, tile.height, GL_NEAREST, GL_RGBA, GL_CLAMP_TO_EDGE,
                                                     photo->PixelPointer(tile.x, tile.y));
      target.SetSize(tile.width, tile.height);
      const FilterParameter parameter(1);
      filter.PrepareOnscreen(parameter, {});
      filter.RenderImage(parameter, {}, source, &target);
      target.ReadPixels(photo->PixelPointer(tile.x, tile.y));
      DeleteTexture(source.sourceTexture);
    }
  }
}
BENCHMARK(RenderChain)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(RenderChain_GL)->Unit(benchmark::kMillisecond)->UseRealTime();

// What a frame of the live preview costs before it is drawn, once the filter knows the picture: nothing is uploaded or
// computed. The argument is the filter type; 1 changes nothing.
void PrepareFrame(benchmark::State& state) {
  GlForTesting gl;
  filter::HostWithPictures host(Photo(512, 384));
  const FilterParameter parameter(state.range(0));
  const auto filter = filter::FilterRegistry::GetInstance().CreateFilter(state.range(0), &host, false);
  filter::RenderContext context;
  context.hundredPercentWidth = context.scaledWidth = context.previewWidth = 512;
  context.hundredPercentHeight = context.scaledHeight = context.previewHeight = 384;
  filter->PrepareOnscreen(parameter, context);
  base::thread::WorkerThreadPool::GetInstance(&host).WaitForMainWorker();
  for (auto _ : state) filter->PrepareOnscreen(parameter, context);
}
void EveryType(benchmark::internal::Benchmark* benchmark) {
  for (int type = 1; type <= 1000; ++type) {
    if (filter::FilterRegistry::GetInstance().HasFilter(type)) benchmark->Arg(type);
  }
}
BENCHMARK(PrepareFrame)->Apply(EveryType)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filterchain
