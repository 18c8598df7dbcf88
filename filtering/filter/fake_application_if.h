#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <tuple>
#include <vector>

#include "base/application_if.h"
#include "base/image/convert.h"
#include "base/image/scale.h"
#include "base/thread/worker_thread_pool.h"
#include "filtering/rendering/job_provider_if.h"

namespace brisel_mobile_tamm::filtering::filter {

// A host for tests: one source picture, and pictures by name.
class FakeApplicationIF : public ApplicationIF {
 public:
  Image source;
  std::map<std::string, std::function<Image()>> pictures;
  std::map<std::string, std::vector<uint8_t>> raw_resources;
  std::vector<std::string> asked_resources;
  std::vector<float> preview_progress;
  std::vector<std::tuple<int32_t, float, float>> chain_progress;  // type, step, total

  // Jobs that run may call it.
  ~FakeApplicationIF() override { base::thread::WorkerThreadPool::GetInstance(nullptr).WaitForMainWorker(); }

  int rerenders() {
    std::lock_guard<std::mutex> lock(mutex_);
    return rerenders_;
  }

  Image LoadBitmapResource(const std::string& name, int32_t type) override {
    auto picture = pictures.find(name);
    return picture == pictures.end() ? nullptr : Converted(picture->second(), type);
  }
  Image CreateAutorotatedTexture(const std::string& name, int32_t type, int32_t, float) override {
    return LoadBitmapResource(name, type);
  }
  Image GetScaledSrcImage(int width, int height, int32_t type) override {
    if (!source) return nullptr;
    return Converted(width == -1 ? source->Clone() : base::image::ResizeBilinear(*source, width, height), type);
  }
  Image GetPreviewSrcImage(int width, int height, int32_t type) override {
    if (!source) return nullptr;
    return width == -1 ? Converted(base::image::ScaleImageToFit(*source, 512), type)
                       : GetScaledSrcImage(width, height, type);
  }
  std::unique_ptr<base::image::ImageHistogram> GetPreviewHistogram() override {
    return source ? std::make_unique<base::image::ImageHistogram>(base::image::ComputeImageHistogram(*source))
                  : nullptr;
  }
  bool LoadRawResource(const std::string& name, std::vector<uint8_t>* bytes) override {
    std::lock_guard<std::mutex> lock(mutex_);
    asked_resources.push_back(name);
    auto resource = raw_resources.find(name);
    if (resource == raw_resources.end()) return false;
    *bytes = resource->second;
    return true;
  }
  bool VisitScaledSrcImage(ImageDataVisitor* visitor) override {
    if (source) visitor->Visit(source->data(), source->width(), source->height(), source->stride(), source->type());
    return source != nullptr;
  }
  void RequestRerender() override {
    std::lock_guard<std::mutex> lock(mutex_);
    ++rerenders_;
  }
  void OnPreviewProgressChanged(float step, float) override {
    std::lock_guard<std::mutex> lock(mutex_);
    preview_progress.push_back(step);
  }
  void OnFilterChainProgressChanged(int32_t type, float step, float total) override {
    std::lock_guard<std::mutex> lock(mutex_);
    chain_progress.emplace_back(type, step, total);
  }

 private:
  static Image Converted(Image image, int32_t type) {
    if (!image || type == image->type()) return image;
    return base::image::ConvertPixels(image->data(), image->width(), image->height(), image->stride(), type);
  }

  std::mutex mutex_;
  int rerenders_ = 0;
};

// For jobs that a test runs itself.
class FakeJobProvider : public rendering::JobProviderIF {
 public:
  explicit FakeJobProvider(ApplicationIF* application) : application_(application) {}
  ApplicationIF* GetApplicationIF() const override { return application_; }
  bool ShouldCancel() const override { return should_cancel; }

  bool should_cancel = false;

 private:
  ApplicationIF* const application_;
};

// A host that has every picture a filter may ask for.
class HostWithPictures : public FakeApplicationIF {
 public:
  explicit HostWithPictures(Image photo) { source = std::move(photo); }
  Image LoadBitmapResource(const std::string& name, int32_t type) override {
    const bool has_two_pixels_a_level = name.find("film") == 0 || name.find("sepia") == 0;
    base::image::ImageDataWrapper ramps(has_two_pixels_a_level ? 512 : 256, 280);
    for (int y = 0; y < ramps.height(); ++y) {
      for (int x = 0; x < ramps.width(); ++x) {
        uint8_t* pixel = ramps.PixelPointer(x, y);
        pixel[0] = pixel[1] = pixel[2] = x * 256 / ramps.width(), pixel[3] = 255;
      }
    }
    return base::image::ConvertPixels(ramps.data(), ramps.width(), ramps.height(), ramps.stride(), type);
  }
};

}  // namespace brisel_mobile_tamm::filtering::filter
