#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/opengles2/offscreen_renderer.h"
#include "base/opengles2/shader_program.h"
#include "base/opengles2/texture_drawer.h"
#include "filtering/filter/filter_base.h"
#include "filtering/filter/filter_info.h"

namespace brisel_mobile_tamm::filtering::filter {

// The base of every GPU filter: it owns one program and draws its source through it, on screen tile by tile or off
// screen. By itself it is filter type 1, which draws the source unchanged.
//
// A filter of its own names its shaders, sets its uniforms in PrepareOnscreen and PrepareOffscreen, and lists the extra
// textures that the shader reads.
class EmptyFilter : public OnscreenFilter, public OffscreenFilter {
 public:
  explicit EmptyFilter(const FilterParams& params);

  void SetupShaderProgram() override;
  int32_t GetFilterType() const override { return 1; }

  bool PrepareOnscreen(const FilterParameter& parameter, const RenderContext& context) override;
  void RenderTile(const FilterParameter& parameter, const RenderContext& context, const TileInfo& tile,
                  int target_width, int target_height, int x, int y, int width, int height) override;

  void PrepareOffscreen(const FilterParameter& parameter, const RenderContext& context) override;
  void RenderImage(const FilterParameter& parameter, const RenderContext& context, const TileInfo& tile,
                   base::opengles2::OffscreenRenderer* target) override;
  void RenderTexture(const FilterParameter& parameter, uint32_t texture, int width, int height,
                     base::opengles2::OffscreenRenderer* target, const base::Matrix3x3* matrix) override;

 protected:
  virtual std::string GetVertexShaderName() const { return "texturedraw.vsh"; }
  virtual std::string GetFragmentShaderName() const { return "texturedraw.fsh"; }

  // At most seven.
  virtual std::vector<TextureBinding> GetTextures(const FilterParameter&, bool /*onscreen*/) { return {}; }

  // Of the program in use. What the program lacks is ignored.
  int Uniform(const char* name) const { return program_->Uniform(name); }
  void SetUniform(const char* name, float x) const { glUniform1f(Uniform(name), x); }
  void SetUniform(const char* name, float x, float y) const { glUniform2f(Uniform(name), x, y); }
  void SetUniform(const char* name, float x, float y, float z) const { glUniform3f(Uniform(name), x, y, z); }
  void SetUniform(const char* name, float x, float y, float z, float w) const {
    glUniform4f(Uniform(name), x, y, z, w);
  }

  const base::opengles2::ShaderProgram& program() const { return *program_; }

  const bool external_texture_;
  ApplicationIF* const application_if_;

 private:
  void SetGeometryUniforms(float flip, int source_width, int source_height) const;

  std::unique_ptr<base::opengles2::ShaderProgram> program_;
  base::opengles2::TextureDrawer drawer_;
};

FilterInfo EmptyFilterInfo();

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
