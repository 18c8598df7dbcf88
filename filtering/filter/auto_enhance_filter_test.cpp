#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "editing/auto_enhance/halide/auto_enhance.h"
#include "editing/face_detection/scripted_modules.h"
#include "filtering/filter/auto_enhance_cpu_job.h"
#include "filtering/filter/auto_enhance_edit_lists.h"
#include "filtering/filter/filter_registry.h"
#include "filtering/filter/filter_testing.h"
#include "filtering/filterchain/filter_parameter.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::image::ImageDataWrapper;
using base::opengles2::GlForTesting;
using base::opengles2::Pixels;
using brisel_editing_filters::EditList;

constexpr int kWidth = 64, kHeight = 48;

class AutoEnhanceFilterTest : public testing::Test {
 protected:
  AutoEnhanceFilterTest() : filter_(FilterRegistry::GetInstance().CreateOffscreenFilter(18, &application_)) {
    application_.source = std::make_unique<ImageDataWrapper>(kWidth, kHeight);
    std::copy(pixels_.begin(), pixels_.end(), application_.source->data());
  }
  ~AutoEnhanceFilterTest() override {
    filter_.reset();
    base::thread::WorkerThreadPool::ShutDown();
  }

  Pixels Draw(int level) {
    parameter_.SetParameterInt(12, level);
    return filter::Draw(filter_.get(), parameter_, pixels_, kWidth, kHeight);
  }

  GlForTesting host_;
  const Pixels pixels_ = Pixels(kWidth * kHeight * 4, 100);
  FakeApplicationIF application_;
  FilterParameter parameter_{18};
  std::unique_ptr<EmptyFilter> filter_;
};

TEST_F(AutoEnhanceFilterTest, LeavesThePictureAloneWithoutALevel) {
  EXPECT_EQ(Draw(0), pixels_);
  EXPECT_TRUE(filter_->Prepare(parameter_, ContextOf(kWidth, kHeight)));
  EXPECT_EQ(filter_->ContextAction(&parameter_, 8), 0);
  EXPECT_TRUE(application_.preview_progress.empty());
}

TEST_F(AutoEnhanceFilterTest, AsksForTheFaceModelsAndFailsWithoutThem) {
  for (const char* name : {"face_finder", "face_landmarks", "face_age"}) application_.raw_resources[name];
  EXPECT_EQ(Draw(1), pixels_);
  EXPECT_THAT(application_.asked_resources,
              testing::ElementsAre("face_finder", "face_landmarks", "face_age", "face_beard"));
  EXPECT_THAT(application_.preview_progress, testing::ElementsAre(0, -1));
  EXPECT_FALSE(filter_->Prepare(parameter_, ContextOf(kWidth, kHeight)));

  const auto image = application_.source->Clone();
  EXPECT_FALSE(filter_->ApplyToImage(image.get()));
  EXPECT_TRUE(std::equal(pixels_.begin(), pixels_.end(), image->data()));
}

TEST_F(AutoEnhanceFilterTest, FindsFacesWithTheModelsOfTheHost) {
  using brisel_editing_face_detection::exa_Scripted;
  brisel_editing_face_detection::exa_initLib();
  const auto modules = brisel_editing_face_detection::ScriptedModules({brisel_editing_face_detection::kFaceFinder});
  exa_Scripted::steps[brisel_editing_face_detection::kFaceFinder] = [](epi_CommonDCR&) { return false; };
  for (const char* name : kFaceModelNames) application_.raw_resources[name];
  application_.raw_resources["face_finder"] = modules[brisel_editing_face_detection::kFaceFinder];

  Draw(1);
  EXPECT_THAT(application_.asked_resources, testing::ElementsAreArray(kFaceModelNames));
  EXPECT_NE(filter_->ContextAction(&parameter_, 8), 0);
  for (const int level : {1, 2}) {
    EditList edit_list;
    ASSERT_TRUE(ReadEditList(parameter_, level, &edit_list));
    EXPECT_EQ(edit_list.edit_list_data().face_data().image_width(), 800);
  }

  // Now that they are known, no model matters.
  Draw(2);
  EXPECT_EQ(application_.asked_resources.size(), std::size(kFaceModelNames));
}

TEST_F(AutoEnhanceFilterTest, NeverWritesOverAnEditListThatItCannotRead) {
  parameter_.SetParameterBuffer(201, "\x0a\x7f", 2);
  Draw(1);
  EXPECT_EQ(filter_->ContextAction(&parameter_, 8), 0);
  EXPECT_EQ(parameter_.GetParameterBuffer(201).size(), 2u);
  parameter_.SetParameterBuffer(201, "", 0);
  EXPECT_EQ(filter_->ContextAction(&parameter_, 6), 0);
  EXPECT_NE(filter_->ContextAction(&parameter_, 8), 0);
  EXPECT_NE(parameter_.GetParameterBuffer(201).size(), 0u);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
