#include "filtering/filter/auto_enhance_cpu_job.h"

#include <chrono>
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

const char* FindFaces(const rendering::JobProviderIF& provider, const buffer_t* image, AutoEnhance* engine) {
  using namespace brisel_editing_face_detection;
  constexpr int kLongSide = 800;
  FaceModuleData models;
  for (const auto& [name, module] : kFaceModels) {
    if (!provider.GetApplicationIF()->LoadRawResource(name, &models[module])) {
      return "face detector data cannot be loaded";
    }
  }
  EditList found;
  auto* faces = found.mutable_edit_list_data()->mutable_face_data();
  const auto should_cancel = [&] { return provider.ShouldCancel(); };
  if (!FillInFaceData(models, image, kLongSide, FaceDetectorOptions(), faces, should_cancel)) {
    return "FillInEditListFaceData failed";
  }
  engine->MergeEditList(found);
  return nullptr;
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

  const char* Run(ApplicationIF* application, ApplicationIF::Image* result) const {
    LOG(INFO) << base::StringPrintf("AutoEnhanceCpuJobMock::doJob begin %p cpu_level=%d", this, cpu_level_);
    const auto picture = application->GetScaledSrcImage(-1, -1, base::image::ImageDataType_RGBA8);
    if (!picture) return "getScaledSrcImage failed";
    *result = picture->Clone();
    const base::image::PixelRect whole = {0, 0, picture->width(), picture->height()};
    if (cpu_level_ == 1) FillChannel(whole, 2, 255, result->get());
    if (cpu_level_ == 2) FillChannel(whole, 0, 255, result->get());
    std::this_thread::sleep_for(std::chrono::seconds(3));
    LOG(INFO) << base::StringPrintf("AutoEnhanceCpuJobMock::doJob begin onJobDone %p", this);
    LOG(INFO) << base::StringPrintf("AutoEnhanceCpuJobMock::doJob end %p", this);
    return nullptr;
  }

 private:
  int cpu_level_ = 0;
};

}  // namespace

bool AutoEnhanceCpuJob::Run(const rendering::JobProviderIF& provider) {
  ApplicationIF* const application = provider.GetApplicationIF();
  if (!is_sharper_) application->OnPreviewProgressChanged(0, 1);
  const bool is_mock = base::FlagRegistry::GetInstance().HasFlag("mock_cpu_job");
  const char* const failure =
      is_mock ? AutoEnhanceCpuJobMock(edit_list_).Run(application, &result_image_) : Enhance(provider);
  if (failure) {
    LOG(ERROR) << "AutoEnhanceCpuJob Error: " << failure;
  } else {
    LOG(ERROR) << "AutoEnhanceCpuJob Completed Successfully:";
  }
  if (!is_sharper_) application->OnPreviewProgressChanged(failure && !provider.ShouldCancel() ? -1 : 1, 1);
  return true;  // even a run that failed may have found faces
}

const char* AutoEnhanceCpuJob::Enhance(const rendering::JobProviderIF& provider) {
  ApplicationIF* const application = provider.GetApplicationIF();
  HalideImageCopier copier(width_, height_);
  if (!application->VisitScaledSrcImage(&copier)) return "VisitSrcImageData failed";
  if (!copier.image()) return "image_creator failed";

  AutoEnhance engine;
  engine.MergeEditList(edit_list_);
  RemoveRedEyes(engine, copier.image());
  if (provider.ShouldCancel()) return kNobodyWaits;
  if (engine.HasFaceData()) {
    LOG(ERROR) << "Face Data already present, detection skipped";
  } else {
    LOG(ERROR) << "Face Data not present, detecting";
    if (const char* failure = FindFaces(provider, copier.image(), &engine)) return failure;
    edit_list_ = engine.GetEditList();
    edit_list_changed_ = true;
  }

  if (provider.ShouldCancel()) return kNobodyWaits;
  AlignedImageBuffer output;
  if (!output.InitFromDimensions(width_, height_, 3, 1, 32)) return "InitFromDimensions failed";
  engine.SetInputImage(*copier.image());
  brisel_editing_auto_enhance_halide::AutoEnhanceRunOptions options;
  options.may_overwrite_input = true;
  options.should_cancel = [&] { return provider.ShouldCancel(); };
  engine.SetRunOptions(options);
  const int level = LevelOf(edit_list_);
  if (engine.HasAutoEnhanceParams()) {
    LOG(ERROR) << "Applying AutoEnhance params, level = " << level;
    if (!engine.Apply(output.buffer())) return "Apply failed";
  } else {
    LOG(ERROR) << "Estimating and Applying AutoEnhance params, level = " << level;
    if (!engine.EstimateParamsAndApply(output.buffer(), true)) return "EstimateParamsAndApply failed";
    edit_list_ = engine.GetEditList();
    edit_list_changed_ = true;
  }
  result_image_ = copier.ReplaceByBitmap(output.buffer());
  return result_image_ ? nullptr : "ResizeBilinear failed";
}

}  // namespace brisel_mobile_tamm::filtering::filter
