#include "filtering/filterchain/filter_chain_renderer.h"

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include "base/opengles2/gl_testing.h"
#include "filtering/filter/fake_application_if.h"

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

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filterchain
