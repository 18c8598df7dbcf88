#include "filtering/filter/auto_enhance_cpu_job.h"

#include <chrono>
#include <iterator>
#include <thread>

#include "base/image/copy_rect.h"
#include "base/port/flag_registry.h"
#include "base/port/logging.h"
#include "base/strings/string_printf.h"
#include "editing/auto_enhance/halide/aligned_image_buffer.h"
#include "editing/auto_enhance/halide/auto_enhance.h"
#include "editing/auto_enhance/redeye/red_eye_filter.h"
#include "editing/face_detection/face_detection.h"
#include "filtering/filter/halide_image_copier.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using brisel_editing_auto_enhance_halide::AlignedImageBuffer;
using brisel_editing_auto_enhance_halide::AutoEnhance;
using brisel_editing_auto_enhance_halide::AutoEnhanceRedEyeFilter;
using brisel_editing_filters::EditList;

int LevelOf(const EditList& edit_list) { return edit_list.edit_list_data().auto_enhance_data().auto_enhance_level(); }

constexpr const char* kNobodyWaits = "nobody waits for the picture";

// The steps below answer what went wrong; null when nothing did. Their progress is logged as errors are, since that is
// all that the host keeps.

void RemoveRedEyes(const AutoEnhance& engine, buffer_t* image) {
  const auto* params = engine.GetRedeyeParams();
  if (!params) {
    LOG(ERROR) << "No RedEye data";
    return;
  }
  LOG(ERROR) << "Executing RedEye filter";
  if (!AutoEnhanceRedEyeFilter(image, *params, image)) LOG(ERROR) << "RedEye filter failed";
}

const char* FindFaces(ApplicationIF* application, const buffer_t* image, AutoEnhance* engine) {
  using namespace brisel_editing_face_detection;
  constexpr FaceModule kModules[] = {kFaceFinder, kLandmarks, kAge, kBeard, kFemale};
  constexpr int kLongSide = 800;
  FaceModuleData models;
  for (size_t i = 0; i < std::size(kModules); ++i) {
    if (!application->LoadRawResource(kFaceModelNames[i], &models[kModules[i]])) {
      return "face detector data cannot be loaded";
    }
  }
  EditList found;
  auto* faces = found.mutable_edit_list_data()->mutable_face_data();
  if (!FillInFaceData(models, image, kLongSide, FaceDetectorOptions(), faces)) return "FillInEditListFaceData failed";
  engine->MergeEditList(found);
  return nullptr;
}

const char* Enhance(ApplicationIF* application, const EditList& edit_list, int width, int height,
                    const std::atomic<bool>& cancelled, AutoEnhanceResult* result) {
  HalideImageCopier copier(width, height);
  if (!application->VisitScaledSrcImage(&copier)) return "VisitSrcImageData failed";
  if (!copier.image()) return "image_creator failed";

  AutoEnhance engine;
  engine.MergeEditList(edit_list);
  RemoveRedEyes(engine, copier.image());
  if (cancelled) return kNobodyWaits;
  if (engine.HasFaceData()) {
    LOG(ERROR) << "Face Data already present, detection skipped";
  } else {
    LOG(ERROR) << "Face Data not present, detecting";
    if (const char* failure = FindFaces(application, copier.image(), &engine)) return failure;
    result->edit_list = engine.GetEditList();
  }

  if (cancelled) return kNobodyWaits;
  AlignedImageBuffer output;
  if (!output.InitFromDimensions(width, height, 3, 1, 32)) return "InitFromDimensions failed";
  engine.SetInputImage(*copier.image());
  const int level = LevelOf(edit_list);
  if (engine.HasAutoEnhanceParams()) {
    LOG(ERROR) << "Applying AutoEnhance params, level = " << level;
    if (!engine.Apply(output.buffer())) return "Apply failed";
  } else {
    LOG(ERROR) << "Estimating and Applying AutoEnhance params, level = " << level;
    if (!engine.EstimateParamsAndApply(output.buffer(), true)) return "EstimateParamsAndApply failed";
    result->edit_list = engine.GetEditList();
  }
  result->image = copier.ReplaceByBitmap(output.buffer());
  return result->image ? nullptr : "ResizeBilinear failed";
}

class AutoEnhanceCpuJobMock {
 public:
  explicit AutoEnhanceCpuJobMock(const EditList& edit_list) {
    LOG(INFO) << "AutoEnhanceCpuJobMock::AutoEnhanceCpuJobMock";
    if (edit_list.edit_list_data().has_auto_enhance_data()) {
      cpu_level_ = LevelOf(edit_list);
    } else {
      LOG(ERROR) << "Error: level missing in edit_list";
    }
  }
  ~AutoEnhanceCpuJobMock() { LOG(INFO) << "AutoEnhanceCpuJobMock::~AutoEnhanceCpuJobMock"; }

  const char* Run(ApplicationIF* application, AutoEnhanceResult* result) const {
    LOG(INFO) << base::StringPrintf("AutoEnhanceCpuJobMock::doJob begin %p cpu_level=%d", this, cpu_level_);
    const auto picture = application->GetScaledSrcImage(-1, -1, base::image::ImageDataType_RGBA8);
    if (!picture) return "getScaledSrcImage failed";
    result->image = picture->Clone();
    const base::image::PixelRect whole = {0, 0, picture->width(), picture->height()};
    if (cpu_level_ == 1) FillChannel(whole, 2, 255, result->image.get());
    if (cpu_level_ == 2) FillChannel(whole, 0, 255, result->image.get());
    std::this_thread::sleep_for(std::chrono::seconds(3));
    LOG(INFO) << base::StringPrintf("AutoEnhanceCpuJobMock::doJob begin onJobDone %p", this);
    LOG(INFO) << base::StringPrintf("AutoEnhanceCpuJobMock::doJob end %p", this);
    return nullptr;
  }

 private:
  int cpu_level_ = 0;
};

}  // namespace

std::unique_ptr<AutoEnhanceResult> RunAutoEnhanceCpuJob(ApplicationIF* application, const EditList& edit_list,
                                                        int width, int height, const std::atomic<bool>& cancelled) {
  auto result = std::make_unique<AutoEnhanceResult>();
  application->OnPreviewProgressChanged(0, 1);
  const bool is_mock = base::FlagRegistry::GetInstance().HasFlag("mock_cpu_job");
  const char* const failure = is_mock ? AutoEnhanceCpuJobMock(edit_list).Run(application, result.get())
                                      : Enhance(application, edit_list, width, height, cancelled, result.get());
  if (failure) {
    LOG(ERROR) << "AutoEnhanceCpuJob Error: " << failure;
  } else {
    LOG(ERROR) << "AutoEnhanceCpuJob Completed Successfully:";
  }
  application->OnPreviewProgressChanged(failure && !cancelled ? -1 : 1, 1);
  return result;
}

}  // namespace brisel_mobile_tamm::filtering::filter
