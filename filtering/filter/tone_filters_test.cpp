// Drama, and what it has in common with tune image and details.
#include <gtest/gtest.h>

#include <cmath>

#include "base/thread/worker_thread_pool.h"
#include "filtering/filter/filter_registry.h"
#include "filtering/filter/filter_testing.h"
#include "filtering/filter/shader_checks.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::GlForTesting;
using base::opengles2::Pixels;

TEST(ToneShaders, Drama) {
  GlForTesting host;
  const Uniforms natural = {
      {"darken", {2}}, {"brighten", {2.6f}}, {"light", {1.05f}}, {"contrast", {0.62f}}, {"colour", {1.05f}}};
  const Uniforms bright = {
      {"darken", {1.4f}}, {"brighten", {2.6f}}, {"light", {1.7f}}, {"contrast", {0.45f}}, {"colour", {1.15f}}};
  const Uniforms dark = {
      {"darken", {2.3f}}, {"brighten", {2}}, {"light", {0.7f}}, {"contrast", {0.66f}}, {"colour", {0.92f}}};
  const struct {
    Rgb colour;
    int upper, lower, tone, skin;
    Uniforms mood;
    float saturation;
    Rgb result;
  } checks[] = {
      {{100, 150, 200}, 220, 60, 150, 0, natural, 1, {87, 134, 180}},
      {{100, 150, 200}, 220, 60, 150, 0, bright, 1, {111, 178, 246}},
      {{100, 150, 200}, 220, 60, 150, 0, dark, 1, {53, 77, 101}},
      {{250, 120, 40}, 200, 20, 137, 0, bright, 0.74f, {247, 131, 59}},
      {{150, 150, 150}, 220, 60, 146, 0, natural, 1, {131, 131, 131}},  // noise: without a surface it would be 133
      {{120, 80, 60}, 220, 60, 87, 0, dark, 0.74f, {22, 17, 14}},
      {{120, 80, 60}, 220, 60, 87, 255, dark, 0.74f, {71, 50, 40}},  // the same as skin
  };
  for (const auto& c : checks) {
    ShaderCheck check{"drama.fsh", 9, 9, c.colour, c.mood, {{"surroundings", Plain(c.upper, c.lower, c.tone, c.skin)}}};
    check.uniforms["strength"] = {1};
    check.uniforms["saturation"] = {c.saturation};
    ExpectNear(c.result, check.Middle(), "drama " + std::to_string(&c - checks));
  }
}

TEST(ToneFilters, LeaveThePhotoAloneUntilASliderMoves) {
  GlForTesting host;
  FakeApplicationIF application;
  const int width = 64, height = 48;
  Pixels photo = base::opengles2::NoisePixels(width * height * 4);
  application.source = std::make_unique<base::image::ImageDataWrapper>(width, height);
  std::copy(photo.begin(), photo.end(), application.source->data());
  for (int type : {4, 13, 9}) {
    const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(type, &application);
    const auto neutral = FilterRegistry::GetInstance().GetDescriptor(type)->CreateDefaultParameter();
    if (type == 9) neutral->SetParameterFloat(12, 0);
    EXPECT_EQ(base::opengles2::LargestDifference(Draw(filter.get(), *neutral, photo, width, height), photo), 0) << type;
    const auto changed = neutral->Clone();
    for (int key : {10, 12, 16}) changed->SetParameterFloat(key, 100);
    EXPECT_GT(base::opengles2::LargestDifference(Draw(filter.get(), *changed, photo, width, height), photo), 20)
        << type;
  }
  // Without a source picture there is nothing to compute from, and nothing is drawn into the photo.
  application.source.reset();
  const auto drama = FilterRegistry::GetInstance().CreateOffscreenFilter(9, &application);
  const auto full = FilterRegistry::GetInstance().GetDescriptor(9)->CreateDefaultParameter();
  EXPECT_EQ(Draw(drama.get(), *full, photo, width, height), photo);
}

// Both above something white.
TEST(ToneFilters, DramaIsForCloudsAndNotForWalls) {
  GlForTesting host;
  const int width = 240, height = 160;
  const auto parameter = FilterRegistry::GetInstance().GetDescriptor(9)->CreateDefaultParameter();
  for (const int cloud : {0, 15}) {
    FakeApplicationIF application;
    application.source = std::make_unique<base::image::ImageDataWrapper>(width, height);
    for (int i = 0; i < width * height; ++i) {
      const int level = i / width < 100 ? std::lround(150 + cloud * std::sin(i % width * 0.1)) : 240;
      std::fill_n(application.source->data() + 4 * i, 4, level);
    }
    const Pixels photo(application.source->data(), application.source->data() + width * height * 4);
    const auto filter = FilterRegistry::GetInstance().CreateOffscreenFilter(9, &application);
    const Pixels drawn = Draw(filter.get(), *parameter, photo, width, height);
    const auto at = [&](int x, int y) { return int{drawn[(y * width + x) * 4]}; };
    if (cloud > 0) {
      EXPECT_GT(at(79, 50) - at(110, 50), 2 * 2 * cloud);  // twice as strong
    } else {
      for (int y = 0; y < 98; ++y) ASSERT_NEAR(at(120, y), 150, 25) << y;
    }
  }
}

TEST(ToneFilters, ComputeOnceAndAskForAnotherFrame) {
  GlForTesting host;
  FakeApplicationIF application;
  application.source = std::make_unique<base::image::ImageDataWrapper>(40, 30);
  const auto filter = FilterRegistry::GetInstance().CreateFilter(9, &application, false);
  const auto parameter = FilterRegistry::GetInstance().GetDescriptor(9)->CreateDefaultParameter();
  EXPECT_FALSE(filter->PrepareOnscreen(*parameter, ContextOf(40, 30)));
  base::thread::WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
  EXPECT_EQ(application.rerenders(), 1);
  for (int frame = 0; frame < 3; ++frame) EXPECT_TRUE(filter->PrepareOnscreen(*parameter, ContextOf(40, 30)));
  // A twin of the same host shares the result; a filter of another host has a picture of its own.
  EXPECT_TRUE(FilterRegistry::GetInstance()
                  .CreateOffscreenFilter(9, &application)
                  ->PrepareOnscreen(*parameter, ContextOf(40, 30)));
  FakeApplicationIF other;
  EXPECT_FALSE(
      FilterRegistry::GetInstance().CreateOffscreenFilter(9, &other)->PrepareOnscreen(*parameter, ContextOf(40, 30)));
  base::thread::WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
  EXPECT_EQ(application.rerenders(), 1);
  filter->InvalidateCache();
  filter->PrepareOnscreen(*parameter, ContextOf(40, 30));
  base::thread::WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
  EXPECT_EQ(application.rerenders(), 2);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
