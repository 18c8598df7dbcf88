#include "filtering/filterchain/filter_chain_renderer.h"

#include <gtest/gtest.h>

#include <atomic>
#include <cstring>
#include <thread>

#include "base/image/crop.h"
#include "base/opengles2/gl_testing.h"
#include "base/thread/worker_thread_pool.h"
#include "filtering/filter/filter_registry.h"
#include "filtering/filter/filter_testing.h"

namespace brisel_mobile_tamm::filtering::filterchain {
namespace {

using base::image::ImageDataWrapper;
using base::opengles2::GlForTesting;
using base::opengles2::Pixels;
using filter::PixelsOf;
using Steps = std::vector<std::tuple<int32_t, float, float>>;

constexpr int32_t kNothing = FilterType::kUnchanged, kEnhance = FilterType::kAutoEnhance;

std::unique_ptr<ImageDataWrapper> NoiseImage(int width, int height) {
  Pixels pixels = base::opengles2::NoisePixels(width * height * 4);
  for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
  return filter::ImageOf(pixels, width, height);
}

FilterChain Chain(std::vector<int32_t> types, const CropGeometry& geometry = {}) {
  FilterChain chain;
  for (int32_t type : types) chain.AddFilterParameter(std::make_unique<FilterParameter>(type));
  chain.SetGeometry(geometry);
  return chain;
}

TEST(ComputeTiles, LeavesNoTileTooThin) {
  auto tiles = ComputeTiles(2500, 1000);
  ASSERT_EQ(tiles.size(), 3u);
  EXPECT_EQ(tiles[2].x, 2048);
  EXPECT_EQ(tiles[2].width, 452);
  tiles = ComputeTiles(2056, 100);
  ASSERT_EQ(tiles.size(), 3u);
  EXPECT_EQ(tiles[2].x, 2040);
  EXPECT_EQ(tiles[2].width, 16);
  EXPECT_EQ(tiles[2].columnSkip, 8);
  EXPECT_EQ(ComputeTiles(3, 2000)[1].width, 3);
}

TEST(FilterChainRenderer, HandsThePictureOnUnchanged) {
  GlForTesting host;
  filter::FakeApplicationIF application;
  for (auto [width, height] : {std::pair(1, 1), {300, 200}, {2056, 1030}, {1030, 2056}}) {
    const auto image = NoiseImage(width, height);
    const Pixels before = PixelsOf(*image);
    // An unknown type is skipped, an auto-enhance edit without a level too, but both are steps.
    FilterChainRenderer(&application).Render(Chain({kNothing, 999, kNothing, kEnhance}), 3, image.get());
    EXPECT_TRUE(PixelsOf(*image) == before) << width << " x " << height;
    EXPECT_TRUE(host.context().IsCurrent());
  }
  EXPECT_EQ(Steps(application.chain_progress.end() - 5, application.chain_progress.end()),
            (Steps{{1, 0, 4}, {999, 1, 4}, {1, 2, 4}, {18, 3, 4}, {1000, 4, 4}}));
}

TEST(FilterChainRenderer, EditsNoPixelTwice) {
  GlForTesting host;
  filter::FakeApplicationIF application;
  // The last tile is so thin that it begins within its neighbour.
  for (auto [width, height] : {std::pair(40, 1030), {1030, 40}, {1030, 1030}}) {
    ImageDataWrapper red(width, height);
    for (int i = 0; i < width * height * 4; ++i) red.data()[i] = i % 4 == 0 ? 150 : 100;
    FilterChain chain = Chain({FilterType::kTuneImage});
    chain.node(0).parameter->SetParameterFloat(kSaturation, 20);
    FilterChainRenderer(&application).Render(chain, 3, &red);
    const Pixels pixels = PixelsOf(red);
    EXPECT_GT(pixels[0], 150);
    for (int c = 0; c < 3; ++c) {
      for (size_t i = c; i < pixels.size(); i += 4) ASSERT_EQ(pixels[i], pixels[c]) << width << " " << i / 4 / width;
    }
  }
  base::thread::ShutDownWorkerThreadPool();
}

TEST(FilterChainRenderer, CropsOnceBeforeTheEdits) {
  GlForTesting host;
  filter::FakeApplicationIF application;
  CropGeometry geometry;
  geometry.cropLeft = 0.25f, geometry.cropWidth = 0.5f;
  for (const auto& types : {std::vector<int32_t>{}, {kNothing}, {kEnhance, kNothing}, {kNothing, kEnhance}}) {
    application.chain_progress.clear();
    const auto image = NoiseImage(80, 40);
    const Pixels cropped = PixelsOf(*base::image::CropImage(*image, {20, 0, 40, 40}));
    FilterChainRenderer(&application).Render(Chain(types, geometry), 3, image.get());
    EXPECT_TRUE(PixelsOf(*image) == cropped);
    EXPECT_EQ(std::count_if(application.chain_progress.begin(), application.chain_progress.end(),
                            [](const auto& step) { return std::get<0>(step) == 20; }),
              1);
  }
  base::thread::ShutDownWorkerThreadPool();
}

TEST(FilterChainRenderer, TellsTheHostOfAnEditThatFailed) {
  GlForTesting host;
  filter::FakeApplicationIF application;  // without face models
  auto first_level = std::make_unique<FilterParameter>(kEnhance);
  first_level->SetParameterInt(kStrength, 1);
  FilterChain chain;
  chain.AddFilterParameter(std::move(first_level));
  const auto image = NoiseImage(64, 48);
  FilterChainRenderer(&application).Render(chain, 3, image.get());
  EXPECT_EQ(application.preview_progress, std::vector<float>{-1});
  EXPECT_TRUE(PixelsOf(*image) == PixelsOf(*NoiseImage(64, 48)));
  base::thread::ShutDownWorkerThreadPool();
}

// Reads three columns and two rows away from each pixel.
class Shift : public filter::EmptyFilter {
 public:
  using EmptyFilter::EmptyFilter;

 protected:
  std::string GetFragmentShaderSource() const override {
    return "precision highp float; uniform lowp sampler2D sourceTexture; uniform highp vec4 sourceTextureRect;"
           "varying vec2 textureCoord;"
           "void main() {"
           "  gl_FragColor = texture2D(sourceTexture, textureCoord + vec2(3.0, 2.0) / sourceTextureRect.zw);"
           "}";
  }
};

// Brings back what the edit before it began with, and writes that down.
class Undo : public filter::EmptyFilter {
 public:
  using EmptyFilter::EmptyFilter;

  bool ApplyToImage(ImageDataWrapper* image) override {
    application_if_->LoadParameterBitmap(FilterParameter(0))->Clone()->MoveTo(image);
    return true;
  }
  int32_t ContextAction(FilterParameter* parameter, int32_t action) override {
    parameter->SetParameterInt(1, action);
    return 1;
  }
};

TEST(FilterChainRenderer, GivesFiltersWhatTheyDeclare) {
  constexpr int32_t kShift = 1, kUndo = 2;
  filter::FilterRegistry registry;
  filter::FilterFlags flags;
  flags.tileBorder = 3;
  registry.RegisterFilterInfo({filter::MakeCreateFunction<Shift>(), flags, FilterParameterDescriptor(kShift, {})});
  flags = {};
  flags.rendersWholeImage = flags.keepsSourceCopy = true;
  registry.RegisterFilterInfo({filter::MakeCreateFunction<Undo>(), flags, FilterParameterDescriptor(kUndo, {})});

  GlForTesting host;
  filter::FakeApplicationIF application;
  for (auto [width, height] : {std::pair(1100, 30), {30, 1100}, {2040, 1030}}) {
    const auto before = NoiseImage(width, height), image = before->Clone();
    const auto shifted = [&](int times) {
      for (int y = 0; y < image->height(); ++y) {
        for (int x = 0; x < image->width(); ++x) {
          const uint8_t* source = before->PixelPointer(std::min(x + 3 * times, image->width() - 1),
                                                       std::min(y + 2 * times, image->height() - 1));
          if (std::memcmp(image->PixelPointer(x, y), source, 4) != 0) return false;
        }
      }
      return true;
    };
    FilterChainRenderer(&application, registry).Render(Chain({kShift, kShift}), 3, image.get());
    EXPECT_TRUE(shifted(2)) << width << " x " << height;
    const FilterChain chain = Chain({kShift, kUndo});
    const auto result = FilterChainRenderer(&application, registry).Render(chain, 3, image.get());
    EXPECT_TRUE(shifted(2)) << width << " x " << height;
    EXPECT_EQ(result->parameter(1).GetParameterInt(1), filter::EmptyFilter::kAfterDrawing);
    EXPECT_FALSE(chain.parameter(1).HasKey(1));
  }
}

// Draws the preview in place of the picture.
class Preview : public filter::EmptyFilter {
 public:
  using EmptyFilter::EmptyFilter;

  bool PrepareOnscreen(const FilterParameter& parameter, const filter::RenderContext& context) override {
    preview_ = context.previewSrcTexture;
    return EmptyFilter::PrepareOnscreen(parameter, context);
  }

 protected:
  std::string GetFragmentShaderSource() const override {
    return "precision highp float; uniform sampler2D preview; varying vec2 imageCoord;"
           "void main() { gl_FragColor = texture2D(preview, imageCoord); }";
  }
  std::vector<filter::TextureBinding> GetTextures(const FilterParameter&) override {
    return {{preview_, Uniform("preview")}};
  }

 private:
  uint32_t preview_ = 0;
};

TEST(FilterChainRenderer, TakesPreviewLayersWithGapsBetweenTheirRows) {
  filter::FilterRegistry registry;
  filter::FilterFlags flags;
  flags.needsPreviewTexture = true;
  registry.RegisterFilterInfo({filter::MakeCreateFunction<Preview>(), flags, FilterParameterDescriptor(1, {})});

  GlForTesting host;
  filter::FakeApplicationIF application;
  const auto wide = NoiseImage(8, 4), image = NoiseImage(5, 4);
  FilterChain chain = Chain({1});
  chain.node(0).previewLayer = std::make_unique<ImageDataWrapper>(wide->data(), 5, 4, wide->stride(), 0, false);
  FilterChainRenderer(&application, registry).Render(chain, 3, image.get());
  EXPECT_TRUE(PixelsOf(*image) == PixelsOf(*chain.node(0).previewLayer->Clone()));
}

// The screen's filters and those of exports have workers and whatever is process-wide in common.
TEST(FilterChainRenderer, ExportsOnOtherThreadsWhileThePreviewComputes) {
  constexpr int kWidth = 64, kHeight = 48, kEditList = 201;
  GlForTesting host;
  filter::HostWithPictures application(NoiseImage(kWidth, kHeight));
  const auto& registry = filter::FilterRegistry::GetInstance();
  FilterChain chain;
  for (int32_t type = 1; type < 1000; ++type) {
    if (!registry.HasFilter(type) || type == FilterType::kCrop) continue;
    auto parameter = filter::DefaultsOf(type);
    if (type == kEnhance) {
      parameter->SetParameterInt(kStrength, 1);
      parameter->SetParameterBuffer(kEditList, "\x2A\2\x0A", 4);  // no faces
    }
    chain.AddFilterParameter(std::move(parameter));
  }
  const auto save = [&] {
    const auto image = NoiseImage(kWidth, kHeight);
    FilterChainRenderer(&application).Render(chain, filter::kRenderScaleFull, image.get());
    return PixelsOf(*image);
  };
  const Pixels alone = save();

  std::atomic<int> exporting{2};
  const auto save_often = [&] {
    for (int i = 0; i < 10; ++i) EXPECT_TRUE(save() == alone) << "export " << i;
    --exporting;
  };
  std::thread first(save_often), second(save_often);
  filter::SetRenderScaleMode(filter::kRenderScalePreview);
  for (int frame = 0; exporting > 0; ++frame) {
    const FilterParameter& defaults = chain.parameter(frame / 3 % chain.size());
    const auto preview = registry.CreateFilter(defaults.GetFilterType(), &application, false);
    const auto dragged = defaults.Clone();
    dragged->SetParameterFloat(kCentreX, frame % 3 * 10000);
    preview->PrepareOnscreen(*dragged, filter::ContextOf(kWidth, kHeight));
    EXPECT_EQ(filter::GetRenderScaleMode(), filter::kRenderScalePreview);
  }
  filter::ResetRenderScaleMode();
  first.join();
  second.join();
  base::thread::WorkerThreadPool::GetInstance(&application).WaitForMainWorker();  // it may still call the host
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filterchain
