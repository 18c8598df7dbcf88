#pragma once

#include <algorithm>
#include <cmath>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "base/opengles2/texture.h"
#include "filtering/filter/background_job.h"
#include "filtering/rendering/ant_blur.h"

namespace brisel_mobile_tamm::filtering::filter {

// The host's preview, blurred around a place that follows the user's finger.
class PreviewBlur {
 public:
  using Blur = std::function<rendering::Picture(const base::image::ImageDataWrapper& preview,
                                                base::thread::WorkerThreadPool* pool)>;

  explicit PreviewBlur(ApplicationIF* application) : job_(application) {}

  // Sees to it that the preview is blurred anew when the numbers that decide the blur are others.
  void Update(std::vector<float> numbers, Blur blur) {
    // One that is not a number would differ from itself in every frame.
    std::replace_if(
        numbers.begin(), numbers.end(), [](float number) { return std::isnan(number); }, 0.0f);
    const rendering::Picture blurred = job_.Update(
        numbers,
        [preview = preview_, blur = std::move(blur)](ApplicationIF* application, const std::atomic<bool>& cancelled) {
          if (!*preview) *preview = application->GetPreviewSrcImage(-1, -1, base::image::ImageDataType_RGBA8);
          return *preview && !cancelled ? blur(**preview, &base::thread::WorkerThreadPool::GetInstance(application))
                                        : nullptr;
        });
    if (blurred) texture_.Upload(*blurred);
  }

  // The plain preview stands in until the first blur is there.
  GLuint TextureOr(GLuint preview) const { return texture_ ? texture_.name() : preview; }

 private:
  // Fetched once for the jobs, which follow each other on the main worker.
  const std::shared_ptr<ApplicationIF::Image> preview_ = std::make_shared<ApplicationIF::Image>();
  BackgroundJob<std::vector<float>, base::image::ImageDataWrapper> job_;
  base::opengles2::Texture texture_;
};

}  // namespace brisel_mobile_tamm::filtering::filter
