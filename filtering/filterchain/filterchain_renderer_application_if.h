#pragma once

#include <memory>
#include <optional>

#include "base/application_if.h"

namespace brisel_mobile_tamm::filtering::filterchain {

// The host as a filter of a chain sees it: the source picture is what the edits before it made.
class FilterchainRendererApplicationIF : public filter::ApplicationIF {
 public:
  explicit FilterchainRendererApplicationIF(filter::ApplicationIF* host) : host_(host) {}

  // All stay the caller's and must outlive the filter that asks for them.
  void SetSourceImage(const base::image::ImageDataWrapper* image) { source_image_ = image; }
  void SetPreviewImage(const base::image::ImageDataWrapper* image) { preview_image_ = image; }
  void SetPreviewHistogram(const std::optional<base::image::ImageHistogram>& histogram) {
    preview_histogram_ = histogram;
  }

  // Takes the place of the host's parameter bitmaps while it is there.
  void SetSourceCopy(Image image) { source_copy_ = std::move(image); }

  Image GetScaledSrcImage(int width, int height, int32_t type) override;
  Image GetPreviewSrcImage(int width, int height, int32_t type) override;
  std::unique_ptr<base::image::ImageHistogram> GetPreviewHistogram() override;
  bool HasEarlierEdits() const override { return preview_histogram_.has_value(); }
  bool VisitScaledSrcImage(ImageDataVisitor* visitor) override;
  void RequestRerender() override {}

  Image LoadBitmapResource(const std::string& name, int32_t type) override {
    return host_->LoadBitmapResource(name, type);
  }
  Image CreateAutorotatedTexture(const std::string& name, int32_t type, int32_t size, float aspect_ratio) override {
    return host_->CreateAutorotatedTexture(name, type, size, aspect_ratio);
  }
  bool LoadRawResource(const std::string& name, std::vector<uint8_t>* bytes) override {
    return host_->LoadRawResource(name, bytes);
  }
  JavaVM* GetJavaVM() override { return host_->GetJavaVM(); }
  std::string GetSourceImageExtraString(int32_t image_id) override {
    return host_->GetSourceImageExtraString(image_id);
  }
  std::string GetPath(int32_t kind) override { return host_->GetPath(kind); }
  jobject OpenInputStream(const std::string& uri) override { return host_->OpenInputStream(uri); }
  int64_t GetStreamLength(const std::string& uri) override { return host_->GetStreamLength(uri); }
  void OnFilterChainProgressChanged(int32_t filter_type, float step, float steps) override {
    host_->OnFilterChainProgressChanged(filter_type, step, steps);
  }
  // Of a preview's progress only its failure matters here: else an edit that failed would look like one that was made.
  void OnPreviewProgressChanged(float step, float steps) override {
    if (step < 0) host_->OnPreviewProgressChanged(step, steps);
  }
  Image LoadParameterBitmap(const FilterParameter& parameter) override {
    return source_copy_ ? source_copy_->View() : host_->LoadParameterBitmap(parameter);
  }

 private:
  filter::ApplicationIF* const host_;
  const base::image::ImageDataWrapper* source_image_ = nullptr;
  const base::image::ImageDataWrapper* preview_image_ = nullptr;
  Image source_copy_;
  std::optional<base::image::ImageHistogram> preview_histogram_;
};

}  // namespace brisel_mobile_tamm::filtering::filterchain
