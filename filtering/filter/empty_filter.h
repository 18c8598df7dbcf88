#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/image/imagedata_wrapper.h"
#include "base/math/matrix3x3.h"
#include "base/opengles2/offscreen_renderer.h"
#include "base/opengles2/shader_program.h"
#include "base/opengles2/texture_drawer.h"
#include "filtering/filter/filter_info.h"
#include "filtering/filter/render_context.h"
#include "filtering/filter/shared_state.h"

namespace brisel_mobile_tamm::filtering::filter {

// The base of every filter: it owns one program and draws a source texture through it, on screen tile by tile or off
// screen. By itself it is filter type 1, which draws the source unchanged.
//
// A filter of its own names its shader, sets its uniforms in PrepareOnscreen, and lists the extra textures that the
// shader reads. Each stays on the thread that made it, with a GL context; several threads may have filters.
class EmptyFilter {
 public:
  // The shader gets all lengths in pixels times the scale.
  explicit EmptyFilter(const FilterParams& params, float pixel_scale = 1);
  virtual ~EmptyFilter() = default;
  EmptyFilter(const EmptyFilter&) = delete;
  EmptyFilter& operator=(const EmptyFilter&) = delete;

  void SetupShaderProgram();
  virtual int32_t GetFilterType() const { return FilterType::kUnchanged; }

  // Puts the program in use for the draws that follow. False while something that the filter computes in the background
  // is missing: it then asks for another frame when that is there, and until then draws the source unchanged.
  virtual bool PrepareOnscreen(const FilterParameter& parameter, const RenderContext& context);

  // The same for a single draw, which no other frame follows: nothing is left to the background.
  virtual void PrepareOffscreen(const FilterParameter& parameter, const RenderContext& context);

  // Into the rectangle of the framebuffer that is bound.
  void RenderTile(const FilterParameter& parameter, const RenderContext& context, const TileInfo& tile,
                  int target_width, int target_height, int x, int y, int width, int height);

  void RenderImage(const FilterParameter& parameter, const RenderContext& context, const TileInfo& tile,
                   base::opengles2::OffscreenRenderer* target);

  // A whole texture in its own size, which the target takes on.
  void RenderTexture(const FilterParameter& parameter, uint32_t texture, int width, int height,
                     base::opengles2::OffscreenRenderer* target,
                     const std::optional<base::Matrix3x3>& matrix = std::nullopt);

  // For filters that take the whole image at once instead of being drawn. False leaves the image as it was.
  virtual bool ApplyToImage(base::image::ImageDataWrapper*) { return false; }

  // The host's surface is another.
  virtual void OnSurfaceChanged() {}

  // The host offers time for work ahead of PrepareOnscreen, and may call it off. False when there was none to do.
  virtual bool Preprocess(int /*width*/, int /*height*/, bool /*offscreen*/, const FilterParameter&) { return false; }
  virtual void SetCancelPreprocess(bool) {}

  // Has all filters compute anew: the host's picture is another, although the render context doesn't tell.
  void InvalidateCache() { ++picture_generation; }

  // For an owner that frees the filter without the context that drew with it. The filter can't draw any more.
  std::unique_ptr<base::opengles2::ShaderProgram> TakeProgram() { return std::move(program_); }

  // What hosts ask for by number.
  enum Action {
    kShuffle = 0,
    kMirror = 1,
    kShuffleVariation = 2,  // within the style
    kFlipLightLeak = 4,
    kFlipScratches = 5,
    kApplyPreset = 6,   // the one held in kStyle
    kAfterDrawing = 8,  // follows each on-screen tile and each edit of a chain
  };
  // Non-zero when the parameter set was changed.
  virtual int32_t ContextAction(FilterParameter*, int32_t /*action*/) { return 0; }

 protected:
  virtual std::string GetFragmentShaderName() const { return "texturedraw_fsh.fsh"; }
  virtual std::string GetFragmentShaderSource() const;

  // At most seven.
  virtual std::vector<TextureBinding> GetTextures(const FilterParameter&) { return {}; }

  // Of the program in use. What it lacks is logged once, and GL ignores what is set there.
  int Uniform(const char* name) const;
  void SetUniform(const char* name, float x) const { glUniform1f(Uniform(name), x); }
  void SetUniform(const char* name, float x, float y) const { glUniform2f(Uniform(name), x, y); }
  void SetUniform(const char* name, float x, float y, float z) const { glUniform3f(Uniform(name), x, y, z); }
  void SetUniform(const char* name, float x, float y, float z, float w) const {
    glUniform4f(Uniform(name), x, y, z, w);
  }
  // The first and the last coordinates of a picture that is mirrored: 1 left to right, 2 upside down, 3 both.
  void SetFlip(const char* name, int mirrored) const;

  ApplicationIF* const application_if_;

 private:
  // What every shader is told, whether it reads that or not.
  void SetPicture(const RenderContext& context, bool is_on_screen) const;

  const bool external_texture_;
  const float pixel_scale_;
  std::unique_ptr<base::opengles2::ShaderProgram> program_;
  mutable std::map<std::string, int, std::less<>> uniforms_;  // where the program has those that were asked for
  base::opengles2::TextureDrawer drawer_;
};

// Binds extra textures to the units from 1 on (unit 0 is the source) for as long as it lives.
class ScopedTextureBindings {
 public:
  explicit ScopedTextureBindings(const std::vector<TextureBinding>& textures);
  ~ScopedTextureBindings();
  ScopedTextureBindings(const ScopedTextureBindings&) = delete;
  ScopedTextureBindings& operator=(const ScopedTextureBindings&) = delete;

 private:
  const size_t count_;
};

}  // namespace brisel_mobile_tamm::filtering::filter
