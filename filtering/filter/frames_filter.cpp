#include <algorithm>
#include <cmath>
#include <vector>

#include "base/image/histogram.h"
#include "base/image/pixel_vector.h"
#include "base/math/trunc_to_int.h"
#include "base/opengles2/texture.h"
#include "base/port/logging.h"
#include "filtering/filter/cached_texture.h"
#include "filtering/filter/curves.h"
#include "filtering/filter/empty_filter.h"
#include "filtering/filter/filters.h"
#include "filtering/filter/random_choice.h"
#include "filtering/filter/shared_state.h"
#include "filtering/filter/tone_match.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::image::ImageDataWrapper;
using base::image::LoadPixel;
using base::image::StorePixel;
using base::opengles2::Texture;

enum Key {
  kIsToned = 9,
  kShiftX = 103,
  kMirrored = 105,
  kShiftY = 113,
  kWidth = 221,
  kFrame = 223,
  kKeepsItsFormat = 224,
};

struct Frame {
  const char* artwork;
  bool has_portrait_artwork, can_shuffle, is_inverted;
  bool is_faded;  // fitted to the photo by fading its halves into each other, not by a cut
};

constexpr Frame kFrames[] = {
    {"plain_frame_00", false, false, false, false}, {"plain_frame_01", false, false, false, false},
    {"plain_frame_02", false, false, false, false}, {"hp_frame_02", false, true, true, true},
    {"hp_frame_09", false, false, false, true},     {"hp_frame_03", false, true, false, true},
    {"hp_frame_04", false, true, false, true},      {"hp_frame_07", false, true, false, true},
    {"hp_frame_12", false, true, false, true},      {"hp_frame_08", false, true, false, true},
    {"hp_frame_11", true, true, false, true},       {"plain_frame_00", false, false, true, false},
    {"plain_frame_01", false, false, true, false},  {"plain_frame_02", false, false, true, false},
    {"hp_frame_01", false, true, false, true},      {"hp_frame_02", false, true, false, true},
    {"hp_frame_00", true, true, false, true},       {"hp_frame_03", false, true, true, true},
    {"hp_frame_04", false, true, true, true},       {"hp_frame_06", false, true, true, true},
    {"hp_frame_07", false, true, true, true},       {"hp_frame_08", false, true, true, true},
    {"hp_frame_12", false, true, true, true},
};
constexpr int kFrameCount = std::size(kFrames);

const Frame& FrameOf(const FilterParameter& parameter) {
  return kFrames[std::clamp(parameter.GetParameterInt(kFrame), 0, kFrameCount - 1)];
}

// How much of the photo a frame covers that keeps its own, square format.
struct Cover {
  explicit Cover(int width, int height)
      : x(width < height ? 1 : static_cast<float>(height) / width),
        y(width < height ? static_cast<float>(width) / height : 1) {}
  float x, y;
};

struct FixedFrameSharedState {
  explicit FixedFrameSharedState(ApplicationIF* application) { MatchStyle(application, &style); }

  Texture style;
  CachedTexture<const Frame*, bool, int> artwork;  // of the frame, whether it keeps its format, and the resolution

 private:
  // The border's tones follow what earlier edits made of the photo, or are those of paper and ink.
  static void MatchStyle(ApplicationIF* application, Texture* style) {
    const auto before = application->HasEarlierEdits() ? application->GetPreviewHistogram() : nullptr;
    const auto photo =
        before ? application->GetPreviewSrcImage(before->width, before->height, base::image::ImageDataType_RGBA8)
               : nullptr;
    if (photo) {
      if (const auto curve = ToneMatch(*before, base::image::ComputeImageHistogram(*photo))) {
        UploadCurve([&](int level) { return (*curve)[level]; }, style);
        return;
      }
    }
    const CurvePicture paper(application, "sepia_curve_for_frames.png", 512);
    UploadCurve([&](int level) { return paper.Rgb(5, level); }, style);
  }
};

// Makes square artwork as long as the photo's format asks, by taking out its middle.
std::unique_ptr<ImageDataWrapper> FitToPhoto(const ImageDataWrapper& artwork, bool is_faded, int width, int height) {
  const bool shortens_rows = height > width;
  const int full = shortens_rows ? artwork.width() : artwork.height();
  const int across = shortens_rows ? artwork.height() : artwork.width();
  // Borders are equally wide on all sides. In a longer panorama they would cover the photo.
  const int least = std::max(full * 2 / 5, 1);
  const int length = std::clamp(
      base::TruncToInt(static_cast<float>(std::min(width, height)) / std::max(width, height) * across), least, full);

  // How much each place takes from the far end: nothing in the first part, all in the last.
  const int border = is_faded ? std::min(length / 10 + 1, length / 2) : length / 2;
  const int faded = is_faded ? length - 2 * border : 0;
  std::vector<float> far_share(length);
  for (int i = border; i < length; ++i) {
    const float t = i - border < faded ? static_cast<float>(i - border) / faded : 1;
    far_share[i] = t * t * (3 - 2 * t);
  }

  auto fitted = std::make_unique<ImageDataWrapper>(shortens_rows ? length : across, shortens_rows ? across : length);
  const int removed = full - length;
  for (int y = 0; y < fitted->height(); ++y) {
    const uint8_t* near = artwork.RowPointer(y);
    const uint8_t* far = shortens_rows ? near + 4 * removed : artwork.RowPointer(y + removed);
    uint8_t* out = fitted->RowPointer(y);
    for (int x = 0; x < fitted->width(); ++x, near += 4, far += 4, out += 4) {
      const float share = far_share[shortens_rows ? x : y];
      StorePixel(LoadPixel(near) * (1 - share) + LoadPixel(far) * share + 0.5f, out);
    }
  }
  return fitted;
}

class FixedFrameQVXFilter : public EmptyFilter {
 public:
  using EmptyFilter::EmptyFilter;

  int32_t GetFilterType() const override { return FilterType::kFrames; }

  bool PrepareOnscreen(const FilterParameter& parameter, const RenderContext& context) override {
    state_ = GetSharedState<FixedFrameSharedState>(application_if_, context);
    LoadFrameTexture(parameter, context);
    EmptyFilter::PrepareOnscreen(parameter, context);
    SetUniform("styleStrength", parameter.GetParameterFloat(kIsToned) > 0 ? 1 : 0);
    if (FrameOf(parameter).is_inverted) {
      SetUniform("frameColorInverter", 1, -1);
    } else {
      SetUniform("frameColorInverter", 0, 1);
    }
    SetFlip("frameTextureFlip", parameter.GetParameterInt(kMirrored));
    SetPlace(parameter, context);
    return true;
  }

  int32_t ContextAction(FilterParameter* parameter, int32_t action) override {
    if (action != kShuffle && action != kMirror) return 0;
    if (action == kShuffle) parameter->SetParameterInt(kFrame, PickRandomIndex(kFrameCount - 1, -1));
    const int mirrored = parameter->GetParameterInt(kMirrored);
    parameter->SetParameterInt(kMirrored, PickRandomIndex(3, mirrored > 4 ? 0 : mirrored));
    return 1;
  }

 protected:
  std::string GetFragmentShaderName() const override { return "fixedframes.fsh"; }

  std::vector<TextureBinding> GetTextures(const FilterParameter&) override {
    return {{state_->artwork.name(), Uniform("frameTexture")}, {state_->style.name(), Uniform("styleTexture")}};
  }

 private:
  void LoadFrameTexture(const FilterParameter& parameter, const RenderContext& context) {
    const Frame& frame = FrameOf(parameter);
    const bool keeps_format = parameter.GetParameterInt(kKeepsItsFormat) == 1;
    const int width = context.hundredPercentWidth, height = context.hundredPercentHeight, mode = GetRenderScaleMode();
    if (!state_->artwork.NeedsUpload(&frame, keeps_format, mode)) return;

    const std::string portrait = frame.has_portrait_artwork && height > width ? "_p" : "";
    const std::string name = frame.artwork + (mode == kRenderScaleSmall     ? "_small" + portrait + ".png"
                                              : mode == kRenderScalePreview ? "_medium" + portrait + ".jpg"
                                                                            : "_large" + portrait + ".jpg");
    auto artwork =
        application_if_->CreateAutorotatedTexture(name, base::image::ImageDataType_RGBA8, 0, context.AspectRatio());
    if (!artwork) {
      LOG(ERROR) << "The frame " << name << " is missing";
      const uint8_t all_photo[4] = {0, 255, 255, 255};
      state_->artwork.Upload(1, 1, all_photo);
      return;
    }
    if (!keeps_format && width != height) artwork = FitToPhoto(*artwork, frame.is_faded, width, height);
    state_->artwork.Upload(*artwork);
  }

  void SetPlace(const FilterParameter& parameter, const RenderContext& context) const {
    const Cover cover(context.hundredPercentWidth, context.hundredPercentHeight);
    const float width = parameter.GetParameterFloat(kWidth) / 1500;
    const float width_x = width / cover.y, width_y = width / cover.x;  // of the upright and the level sides
    float shift_x = 0, shift_y = 0, scale_x = 1, scale_y = 1;
    if (parameter.GetParameterInt(kKeepsItsFormat) != 0) {
      shift_x = (1 - cover.x) * 0.5f + parameter.GetParameterFloat(kShiftX) * 0.0001f;
      shift_y = (1 - cover.y) * 0.5f + parameter.GetParameterFloat(kShiftY) * 0.0001f;
      scale_x = 1 / cover.x;
      scale_y = 1 / cover.y;
    }
    const auto inner = [](float scale, float border) {
      const float left = 1 - 2 * scale * border;
      return left > 0 ? scale / left : 10000;
    };
    SetUniform("frameShiftAndScale", -shift_x, -shift_y, scale_x, scale_y);
    SetUniform("frameShiftOffsetAndScale", -shift_x - width_x, -shift_y - width_y, inner(scale_x, width_x),
               inner(scale_y, width_y));
  }

  std::shared_ptr<FixedFrameSharedState> state_;
};

// A frame in its own format leaves only the part of the photo that it covers.
base::image::PixelRect FixedFrameFrameRect(const FilterParameter& parameter, int width, int height) {
  const int keeps_format = parameter.GetParameterInt(kKeepsItsFormat);
  const Cover cover(width, height);
  const float cover_x = keeps_format == 1 ? cover.x : 1, cover_y = keeps_format == 1 ? cover.y : 1;
  const int covered_width = std::clamp<int>(std::lround(width * cover_x), 1, width);
  const int covered_height = std::clamp<int>(std::lround(height * cover_y), 1, height);
  const auto start = [&](float cover, int32_t key, int size, int covered) {
    const float shift = keeps_format != 0 ? parameter.GetParameterFloat(key) * 0.0001f : 0;
    return std::clamp(base::TruncToInt(std::round(size * ((1 - cover) * 0.5f + shift))), 0, size - covered);
  };
  return {start(cover_x, kShiftX, width, covered_width), start(cover_y, kShiftY, height, covered_height), covered_width,
          covered_height};
}

void ActivatePreset(FilterParameter* parameter, int32_t, int32_t frame) { parameter->SetParameterInt(kFrame, frame); }

}  // namespace

bool FrameShouldShuffle(int frame) { return frame >= 0 && frame < kFrameCount && kFrames[frame].can_shuffle; }

FilterInfo FixedFrameFilterInfo() {
  constexpr float kMost = 2147483648;
  FilterFlags flags;
  flags.needsPreviewImage = true;
  FilterInfo info = {MakeCreateFunction<FixedFrameQVXFilter>(), flags,
                     FilterParameterDescriptor(FilterType::kFrames, {{kWidth, -100, -10, 100},
                                                                     {kFrame, 0, 1, kFrameCount - 1},
                                                                     {kKeepsItsFormat, 0, 0, 100},
                                                                     {kShiftX, -kMost, 0, kMost},
                                                                     {kShiftY, -kMost, 0, kMost},
                                                                     {kMirrored, 0, 0, 1000},
                                                                     {kIsToned, 0, 1, 1}}),
                     ActivatePreset};
  info.resultRect = FixedFrameFrameRect;
  return info;
}

}  // namespace brisel_mobile_tamm::filtering::filter
