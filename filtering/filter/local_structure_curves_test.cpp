#include "filtering/filter/local_structure_curves.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "filtering/filter/fake_application_if.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

TEST(LocalStructureCurves, PullsTonesToThoseThatAreFrequent) {
  base::image::ImageDataWrapper image(100, 40);
  std::fill(image.data(), image.data() + 100 * 40 * 4, 128);
  base::thread::WorkerThreadPool pool(nullptr);
  LocalStructureCurves structure;
  structure.ComputeCurves(image, &pool);
  EXPECT_EQ(structure.columns, 25);
  EXPECT_EQ(structure.rows, 10);
  EXPECT_EQ(structure.extent_y, 10);
  // Bin 32 holds all pixels: its own tone stays, those up to 15 bins away are drawn to it, others know nothing of it.
  EXPECT_NEAR(structure.curves[32], 4 * 32.5, 2);
  EXPECT_GT(structure.curves[28], 4 * 28.5);
  EXPECT_LT(structure.curves[36], 4 * 36.5);
  EXPECT_LT(structure.curves[5], 4 * 15);
}

TEST(LocalStructureCurves, TakesTheWholePhotoWhereThePreviewIsTooSmall) {
  FakeApplicationIF application;
  application.source = std::make_unique<base::image::ImageDataWrapper>(1000, 30);
  std::fill(application.source->data(), application.source->data() + 1000 * 30 * 4, 128);
  const auto extent = [&](int preview_width) {
    const auto preview = application.GetPreviewSrcImage(preview_width, 6, base::image::ImageDataType_RGBA8);
    LocalStructureCurves structure;
    structure.ComputeCurves(FakeJobProvider(&application), *preview, 1000, 30);
    return structure.extent_x;
  };
  EXPECT_FLOAT_EQ(extent(199), 1000 / 40.0f);
  EXPECT_FLOAT_EQ(extent(210), 210 / 9.0f);
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
