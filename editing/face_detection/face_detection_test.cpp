#include "editing/face_detection/face_detection.h"

#include <gmock/gmock.h>

#include "editing/face_detection/scripted_modules.h"
#include "eim_ByteImage.h"
#include "vfr_VdeFaceFinder.h"
#include "vpf_SatDetector.h"
#include "vpf_testing.h"

namespace brisel_editing_face_detection {
namespace {

using testing::HasSubstr;
using Face = brisel_editing_core::CompactFaceParams;

class FillInFaceDataTest : public testing::Test {
 protected:
  FillInFaceDataTest() {
    exa_initLib();
    exa_Scripted::commands.clear();
    exa_Scripted::steps[kFaceFinder] = [this](epi_CommonDCR& carrier) {
      const auto& searched = carrier.record<eim_ByteImage>(epi_MAIN_BYTE_IMAGE);
      brightness_ = searched.row(searched.height() / 2)[searched.width() / 2];
      return false;
    };
    face_data_.add_compact_face_params();
  }

  // A grey picture, plane by plane.
  bool Search(const FaceModuleData& modules, int width, int height, int long_side = 800) {
    pixels_.assign(std::max(3 * width * height, 1), 77);
    buffer_t image;
    image.host = pixels_.data();
    image.elem_size = 1;
    const int extents[] = {width, height, 3}, strides[] = {1, width, width * height};
    std::copy_n(extents, 3, image.extent);
    std::copy_n(strides, 3, image.stride);
    return FillInFaceData(modules, &image, long_side, {}, &face_data_);
  }

  std::vector<uint8_t> pixels_;
  int brightness_ = 0;
  brisel_editing_filters::EditListFaceData face_data_;
};

TEST_F(FillInFaceDataTest, SearchesACopyOfOneSize) {
  const struct {
    int width, height, searched_width, searched_height;
  } rows[] = {{4000, 3000, 800, 600}, {3000, 4000, 600, 800}, {1000, 3, 800, 2}, {3, 1000, 2, 800},
              {500, 400, 800, 640},   {800, 600, 800, 600},   {1000, 1, 800, 1}};
  for (const auto& row : rows) {
    brightness_ = 0;
    EXPECT_TRUE(Search(ScriptedModules({kFaceFinder}), row.width, row.height));
    EXPECT_EQ(face_data_.image_width(), row.searched_width);
    EXPECT_EQ(face_data_.image_height(), row.searched_height);
    EXPECT_EQ(face_data_.compact_face_params_size(), 0);
    EXPECT_EQ(brightness_, 77) << row.width << " x " << row.height;
  }
}

TEST_F(FillInFaceDataTest, LeavesTheFaceDataAloneWhenItFails) {
  const FaceModuleData finder = ScriptedModules({kFaceFinder}), landmarks = ScriptedModules({kLandmarks});
  const struct {
    FaceModuleData modules;
    int width, long_side;
    const char* log;
  } rows[] = {{{}, 9, 800, "module_data is not valid."},
              {finder, 0, 800, "image width or height is invalid."},
              {finder, 9, 0, "image width or height is invalid."},
              {landmarks, 9, 800, "Face detector failed."}};
  for (const auto& row : rows) {
    testing::internal::CaptureStderr();
    EXPECT_FALSE(Search(row.modules, row.width, 9, row.long_side));
    EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr(row.log));
    EXPECT_EQ(face_data_.compact_face_params_size(), 1);
  }
}

// Takes bright squares that are dark inside for faces.
std::vector<uint8_t> SquareFinder() {
  vpf_SatSettings settings;
  settings.feature = vpf_testing::squareFeature();
  egp_SpatialGraph eyes;
  eyes.addNode().position = {6, 8, 0};
  eyes.addNode().position = {18, 8, 0};
  eyes.node(1).id = 1;
  settings.refGraph = eyes;
  vpf_SatDetector detector;
  detector.setSettings(settings);
  vfr_VdeFaceFinder finder;
  finder.fromString(
      ("vfr_VdeFaceFinder vfr_VdeFaceFinder version = 1.00 detector = " + ebs_testing::written(detector)).c_str());
  const std::string bytes = ebs_testing::written(finder, esm_IO_BINARY);
  return BytesOf(bytes);
}

TEST(FaceModels, FindAndSurviveDamage) {
  exa_initLib();
  constexpr int kSize = 96;
  eim_ByteImage picture = vpf_testing::squarePicture(kSize, kSize, 30, 20, 48);
  buffer_t image;
  image.host = picture.row(0);
  image.elem_size = 1;
  const int extents[] = {kSize, kSize, 3}, strides[] = {1, kSize, 0};
  std::copy_n(extents, 3, image.extent);
  std::copy_n(strides, 3, image.stride);
  brisel_editing_filters::EditListFaceData face_data;
  const auto search = [&](const std::vector<uint8_t>& finder) {
    FaceModuleData modules;
    modules[kFaceFinder] = finder;
    return FillInFaceData(modules, &image, kSize, {}, &face_data);
  };

  std::vector<uint8_t> finder = SquareFinder();
  ASSERT_TRUE(search(finder));
  ASSERT_EQ(face_data.compact_face_params_size(), 1);
  EXPECT_NEAR(face_data.compact_face_params(0).detection_bounding_box().top_left().x(), 30, 3);

  testing::internal::CaptureStderr();
  for (size_t size = 1; size < finder.size(); size += 7) {
    EXPECT_FALSE(search({finder.begin(), finder.begin() + size})) << size;
  }
  for (size_t i = 0; i < finder.size(); ++i) {
    std::vector<uint8_t> changed = finder;
    changed[i] ^= 0x81;
    search(changed);  // may still be a model
  }
  EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr("Face detector failed."));
}

}  // namespace
}  // namespace brisel_editing_face_detection
