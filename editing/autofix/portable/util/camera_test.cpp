/*
 * Checks the camera lookups against the real sensor table, through metadata that Metadata() builds
 * from a make, a model and a speed. The expected widths depend on the order of the table's rows,
 * because the first overlap wins, so the last test also checks that order and the range of the
 * sizes.
 */
#include "editing/autofix/portable/util/camera.h"

#include <gtest/gtest.h>

#include <cstring>

#include "editing/autofix/portable/util/camera_sensor_sizes.h"

namespace brisel_editing_autofix {
namespace {

brisel::ImageMetadata Metadata(const char* make, const char* model, int iso) {
  brisel::ImageMetadata metadata;
  metadata.set_camera_make(make);
  metadata.set_camera_model(model);
  metadata.set_iso_speed(iso);
  return metadata;
}

TEST(Camera, FindsTheFirstSensorWhoseNamesOverlap) {
  struct {
    const char *make, *model;
    // A width of 0 stands for a camera that is not found.
    float width_mm;
  } const cases[] = {{"NIKON CORPORATION", "NIKON D700", 23.7f},  // the D70 comes first
                     {"SONY", "DSLR-A100", 23.6f},
                     {"", "N Digital", 36},
                     {"FUJIFILM", "X100V", 23.5f},  // no X10, whose sensor is small
                     {"NIKON CORPORATION", "NIKON Z 50", 23.5f},
                     {"NIKON CORPORATION", "no such camera", 0}};
  for (const auto& [make, model, width_mm] : cases) {
    const auto sensor = LookUpSensorSize(Metadata(make, model, 100));
    EXPECT_NEAR(sensor ? sensor->width_mm : 0, width_mm, 0.05) << model;
  }
  // Here the make was never set, unlike the empty one above, which still finds a sensor.
  brisel::ImageMetadata no_make;
  no_make.set_camera_model("N Digital");
  EXPECT_FALSE(LookUpSensorSize(no_make));
}

TEST(Camera, WeighsTheSensorAgainstItsSpeed) {
  // Exact equality holds because the area ratio is 1 and 100 / 1600 is a power of two.
  EXPECT_EQ(ComputeSensorFactor(Metadata("Contax", "N Digital", 1600)), 0.0625f);
  EXPECT_GT(ComputeSensorFactor(Metadata("Contax", "N Digital", 1599)), 0.0625f);
  EXPECT_NEAR(*ComputeSensorFactor(Metadata("Nikon", "1 J1", 100)), 0.3667, 1e-4);  // a third of the width
  EXPECT_FALSE(ComputeSensorFactor(Metadata("Contax", "N Digital", 0)));
  EXPECT_FALSE(ComputeSensorFactor(Metadata("Contax", "no such camera", 100)));
}

TEST(Camera, KnowsPhones) {
  EXPECT_TRUE(IsPhoneCamera(Metadata("samsung", "Galaxy S4", 100)));
  // The make "lge" contains "lg", and the empty model does no harm.
  EXPECT_TRUE(IsPhoneCamera(Metadata("LGE", "", 100)));
  EXPECT_FALSE(IsPhoneCamera(Metadata("NIKON CORPORATION", "NIKON D700", 100)));
  EXPECT_FALSE(IsPhoneCamera({}));
  EXPECT_TRUE(IsMirelleDevice(Metadata("", "The Mirelle 2", 100)));
  // The name counts in the model but not in the make.
  EXPECT_FALSE(IsMirelleDevice(Metadata("mirelle", "", 100)));
}

TEST(Camera, SensorsAreSortedAndPlausible) {
  int cameras = 0;
  const char* previous = "";
  for (const CameraSensorSize* camera = kCameraSensorSizeTable; camera->make; ++camera, ++cameras) {
    // Equal neighbours are allowed, as two makes may share a model name.
    EXPECT_LE(std::strcmp(previous, camera->model), 0) << camera->model;
    EXPECT_GT(camera->height_mm, 2) << camera->model;
    EXPECT_LT(camera->height_mm, camera->width_mm) << camera->model;
    EXPECT_LE(camera->width_mm, 54) << camera->model;
    previous = camera->model;
  }
  EXPECT_GT(cameras, 500);
}

}  // namespace
}  // namespace brisel_editing_autofix
