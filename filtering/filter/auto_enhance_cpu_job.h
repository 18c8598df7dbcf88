#pragma once

#include <utility>

#include "base/application_if.h"
#include "brisel/editing/filters/protos/edit_list.pb.h"
#include "editing/face_detection/face_modules.h"
#include "filtering/rendering/job_provider_if.h"

namespace brisel_mobile_tamm::filtering::filter {

using brisel_editing_face_detection::FaceModule;

// The raw resources with which the host has faces found, in the order in which they are asked for.
constexpr struct {
  const char* name;
  FaceModule module;
} kFaceModels[] = {{"face_finder", FaceModule::kFaceFinder},
                   {"face_landmarks", FaceModule::kLandmarks},
                   {"face_age", FaceModule::kAge},
                   {"face_beard", FaceModule::kBeard},
                   {"face_female", FaceModule::kFemale}};

// Enhances the host's picture in the given size, on a worker thread: with the parameters that the edit list stores, or
// else with new ones. Looks for faces if the list doesn't tell about them. The host isn't told of the progress of a
// picture that is only sharper than the one on its screen.
//
// Under the flag "mock_cpu_job" it only tints the picture, blue at level 1 and red at level 2, and takes its time.
class AutoEnhanceCpuJob {
 public:
  AutoEnhanceCpuJob(brisel_editing_filters::EditList edit_list, int width, int height, bool is_sharper = false)
      : edit_list_(std::move(edit_list)), width_(width), height_(height), is_sharper_(is_sharper) {}

  bool Run(const rendering::JobProviderIF& provider);

  // None after a failure.
  ApplicationIF::Image TakeResultImage() { return std::move(result_image_); }

  // Whether the run found out what the edit list didn't hold before.
  bool HasNewEditList() const { return edit_list_changed_; }
  const brisel_editing_filters::EditList& GetEditList() const { return edit_list_; }

 private:
  const char* Enhance(const rendering::JobProviderIF& provider);

  brisel_editing_filters::EditList edit_list_;
  int width_, height_;
  bool is_sharper_;
  bool edit_list_changed_ = false;
  ApplicationIF::Image result_image_;
};

}  // namespace brisel_mobile_tamm::filtering::filter
