#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/thread/worker_thread_pool.h"
#include "brisel/editing/auto_enhance/protos/lut_curve_filter_params.pb.h"
#include "editing/face_detection/scripted_modules_testing.h"
#include "filtering/filter/auto_enhance_edit_lists.h"
#include "filtering/filter/filter_testing.h"
#include "filtering/filterchain/filter_parameter.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::GlForTesting;
using base::opengles2::LargestDifference;
using base::opengles2::Pixels;
using brisel_editing_auto_enhance::lut_curve_filter_params;
using brisel_editing_filters::EditList;
using brisel_editing_filters::FilterAttributes;

constexpr int kWidth = 64, kHeight = 48;

class AutoEnhanceFilterTest : public testing::Test {
 protected:
  AutoEnhanceFilterTest()
      : filter_(FilterRegistry::GetInstance().CreateOffscreenFilter(FilterType::kAutoEnhance, &application_)) {
    application_.source = ImageOf(pixels_, kWidth, kHeight);
  }
  ~AutoEnhanceFilterTest() override {
    filter_.reset();
    base::thread::ShutDownWorkerThreadPool();
  }

  Pixels Draw(int level) {
    parameter_.SetParameterInt(kStrength, level);
    return filter::Draw(filter_.get(), parameter_, pixels_, kWidth, kHeight);
  }

  GlForTesting host_;
  const Pixels pixels_ = Pixels(kWidth * kHeight * 4, 100);
  FakeApplicationIF application_;
  FilterParameter parameter_{FilterType::kAutoEnhance};
  std::unique_ptr<EmptyFilter> filter_;
};

TEST_F(AutoEnhanceFilterTest, LeavesThePictureAloneWithoutALevel) {
  EXPECT_EQ(Draw(0), pixels_);
  EXPECT_TRUE(filter_->PrepareOnscreen(parameter_, ContextOf(kWidth, kHeight)));
  EXPECT_EQ(filter_->ContextAction(&parameter_, EmptyFilter::kAfterDrawing), 0);
  EXPECT_TRUE(application_.preview_progress.empty());
}

TEST_F(AutoEnhanceFilterTest, AsksForTheFaceModelsAndFailsWithoutThem) {
  for (const char* name : {"face_finder", "face_landmarks", "face_age"}) application_.raw_resources[name];
  EXPECT_EQ(Draw(1), pixels_);
  EXPECT_THAT(application_.asked_resources,
              testing::ElementsAre("face_finder", "face_landmarks", "face_age", "face_beard"));
  EXPECT_THAT(application_.preview_progress, testing::ElementsAre(0, -1));
  EXPECT_FALSE(filter_->PrepareOnscreen(parameter_, ContextOf(kWidth, kHeight)));

  const auto image = application_.source->Clone();
  EXPECT_FALSE(filter_->ApplyToImage(image.get()));
  EXPECT_TRUE(std::equal(pixels_.begin(), pixels_.end(), image->data()));
}

TEST_F(AutoEnhanceFilterTest, FindsFacesWithTheModelsOfTheHost) {
  using brisel_editing_face_detection::exa_Scripted;
  brisel_editing_face_detection::exa_initLib();
  const auto modules = brisel_editing_face_detection::ScriptedModules({brisel_editing_face_detection::kFaceFinder});
  exa_Scripted::steps[brisel_editing_face_detection::kFaceFinder] = [](epi_CommonDCR&) { return false; };
  const char* const names[] = {"face_finder", "face_landmarks", "face_age", "face_beard", "face_female"};
  for (const char* name : names) application_.raw_resources[name];
  application_.raw_resources["face_finder"] = modules[brisel_editing_face_detection::kFaceFinder];

  parameter_.SetParameterInt(kStrength, 2);
  filter_->PrepareOnscreen(parameter_, ContextOf(kWidth, kHeight));
  base::thread::WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
  Draw(1);  // the other level has found them, so nobody searches again
  EXPECT_THAT(application_.asked_resources, testing::ElementsAreArray(names));
  EXPECT_NE(filter_->ContextAction(&parameter_, EmptyFilter::kAfterDrawing), 0);
  for (const int level : {1, 2}) {
    EditList edit_list;
    ASSERT_TRUE(ReadEditList(parameter_, level, &edit_list));
    EXPECT_EQ(edit_list.edit_list_data().face_data().image_width(), 800);
  }
}

TEST_F(AutoEnhanceFilterTest, NeverWritesOverAnEditListThatItCannotRead) {
  parameter_.SetParameterBuffer(201, "\x0a\x7f", 2);
  Draw(1);
  EXPECT_EQ(filter_->ContextAction(&parameter_, EmptyFilter::kAfterDrawing), 0);
  EXPECT_EQ(parameter_.GetParameterBuffer(201).size(), 2u);
  parameter_.SetParameterBuffer(201, "", 0);
  EXPECT_EQ(filter_->ContextAction(&parameter_, EmptyFilter::kApplyPreset), 0);
  EXPECT_NE(filter_->ContextAction(&parameter_, EmptyFilter::kAfterDrawing), 0);
  EXPECT_NE(parameter_.GetParameterBuffer(201).size(), 0u);
}

// An edit list that brightens, of a picture without faces.
EditList Brighter() {
  EditList list;
  list.mutable_edit_list_data()->mutable_face_data()->set_image_width(kWidth);
  auto* filter = list.add_filters();
  filter->mutable_filter_attributes()->add_attributes(FilterAttributes::ATTRIBUTE_1);
  filter->MutableExtension(lut_curve_filter_params)->mutable_internal_params()->set_strength(1);
  return list;
}

TEST_F(AutoEnhanceFilterTest, DrawsThePictureThatItsJobMade) {
  WriteEditList(Brighter(), 1, &parameter_);
  const Pixels brighter = Draw(1);
  EXPECT_EQ(brighter[0], 116);
  EXPECT_EQ(brighter[3], 255);
  EXPECT_TRUE(application_.asked_resources.empty());
  EXPECT_THAT(application_.preview_progress, testing::ElementsAre(0, 1));
  EXPECT_EQ(Draw(1), brighter);
  EXPECT_EQ(application_.preview_progress.size(), 2u);

  // Until the other level is there, this one stands in. It knows of the faces, but can't estimate here.
  EXPECT_EQ(Draw(2), brighter);
  base::thread::WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
  EXPECT_THAT(application_.preview_progress, testing::ElementsAre(0, 1, 0, -1));
  EXPECT_TRUE(application_.asked_resources.empty());

  EXPECT_NE(filter_->ContextAction(&parameter_, EmptyFilter::kAfterDrawing), 0);
  EditList stored;
  ASSERT_TRUE(ReadEditList(parameter_, 2, &stored));
  EXPECT_EQ(stored.edit_list_data().auto_enhance_data().auto_enhance_level(), 2);
  EXPECT_EQ(stored.edit_list_data().face_data().image_width(), kWidth);
  EXPECT_EQ(filter_->ContextAction(&parameter_, EmptyFilter::kAfterDrawing), 0);
}

TEST_F(AutoEnhanceFilterTest, MakesOneMorePictureHoweverPeopleZoom) {
  WriteEditList(Brighter(), 1, &parameter_);
  parameter_.SetParameterInt(kStrength, 1);
  const auto on_screen = FilterRegistry::GetInstance().CreateFilter(FilterType::kAutoEnhance, &application_, false);
  RenderContext context = ContextOf(kWidth, kHeight);
  std::vector<bool> are_ready;
  for (const int quarters : {1, 1, 2, 3, 4, 8, 3, 1, 4}) {
    context.scaledWidth = kWidth * quarters / 4;
    context.scaledHeight = kHeight * quarters / 4;
    are_ready.push_back(on_screen->PrepareOnscreen(parameter_, context));
    base::thread::WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
    parameter_.SetParameterBuffer(201, "", 0);  // a host may forget its edit list
  }
  EXPECT_THAT(are_ready, testing::ElementsAre(false, true, true, true, true, true, true, true, true));
  EXPECT_EQ(application_.rerenders(), 2);
  EXPECT_THAT(application_.preview_progress, testing::ElementsAre(0, 1));
  EXPECT_TRUE(application_.asked_resources.empty());
}

// Draws a photo on screen in the sizes to which people zoom.
class AutoEnhanceOnScreenTest : public AutoEnhanceFilterTest {
 protected:
  AutoEnhanceOnScreenTest() {
    WriteEditList(Brighter(), 1, &parameter_);
    parameter_.SetParameterInt(kStrength, 1);
  }

  void Open(int width, int height, int (*grey)(int x, int y)) {
    application_.source = std::make_unique<base::image::ImageDataWrapper>(width, height);
    for (int y = 0; y < height; ++y) {
      for (int x = 0; x < width; ++x) std::fill_n(application_.source->PixelPointer(x, y), 4, grey(x, y));
    }
  }

  Pixels Show(int width, int height) {
    RenderContext context = ContextOf(application_.source->width(), application_.source->height());
    context.scaledWidth = width;
    context.scaledHeight = height;
    for (int rerenders = -1; rerenders != application_.rerenders();) {
      rerenders = application_.rerenders();
      on_screen_->PrepareOnscreen(parameter_, context);
      base::thread::WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
    }
    TileInfo whole;
    whole.width = width;
    whole.height = height;
    base::opengles2::OffscreenRendererRenderBuffer screen;
    screen.SetSize(width, height);
    on_screen_->RenderImage(parameter_, context, whole, &screen);
    return base::opengles2::ReadBack(screen);
  }

  const std::unique_ptr<EmptyFilter> on_screen_ =
      FilterRegistry::GetInstance().CreateFilter(FilterType::kAutoEnhance, &application_, false);
};

TEST_F(AutoEnhanceOnScreenTest, IsAsSharpAsBeforeOncePeopleZoomOutAgain) {
  Open(2048, 9, [](int, int y) { return y % 4 < 2 ? 60 : 160; });
  const Pixels whole = Show(1024, 5);
  Show(2048, 9);
  EXPECT_EQ(LargestDifference(Show(1024, 5), whole), 0);
}

TEST_F(AutoEnhanceOnScreenTest, SkipsNoPixelsOnSmallScreens) {
  Open(1440, 8, [](int x, int) { return (x + 1) % 4 < 2 ? 160 : 60; });
  const Pixels sharp = Show(1440, 8);
  EXPECT_NEAR(Show(360, 2)[0], (sharp[0] + sharp[4]) / 2, 1);
}

TEST_F(AutoEnhanceFilterTest, HandsThePictureOverWhole) {
  WriteEditList(Brighter(), 1, &parameter_);
  parameter_.SetParameterInt(kStrength, 1);
  const RenderContext context = ContextOf(kWidth, kHeight);
  EXPECT_FALSE(filter_->PrepareOnscreen(parameter_, context));
  base::thread::WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker();
  EXPECT_TRUE(filter_->PrepareOnscreen(parameter_, context));
  const auto image = application_.source->Clone();
  ASSERT_TRUE(filter_->ApplyToImage(image.get()));
  EXPECT_EQ(image->PixelPointer(9, 9)[1], 116);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
