#include "filtering/filter/empty_filter.h"

#include "base/port/logging.h"
#include "filtering/filter/background_job.h"
#include "filtering/filter/filters.h"
#include "filtering/filter/shader_string.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using base::opengles2::OffscreenRenderer;
using base::opengles2::Rect;
using base::opengles2::ShaderProgram;

Rect RectOf(const TileInfo& tile) {
  return {static_cast<float>(tile.x), static_cast<float>(tile.y), static_cast<float>(tile.width),
          static_cast<float>(tile.height)};
}

Rect RectOf(int x, int y, int width, int height) {
  return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(width), static_cast<float>(height)};
}

const base::Matrix3x3* MatrixOf(const TileInfo& tile) {
  return tile.transformMatrix ? &*tile.transformMatrix : nullptr;
}

std::string ForExternalTexture(std::string source) {
  const std::string plain = "uniform lowp sampler2D sourceTexture;";
  const size_t declaration = source.find(plain);
  if (declaration != std::string::npos) {
    source.replace(declaration, plain.size(), "uniform lowp samplerExternalOES sourceTexture;");
  }
  return "#extension GL_OES_EGL_image_external : require\n" + source;
}

}  // namespace

EmptyFilter::EmptyFilter(const FilterParams& params, float pixel_scale)
    : application_if_(params.applicationIF),
      external_texture_(params.externalTexture),
      pixel_scale_(pixel_scale),
      drawer_(params.externalTexture, pixel_scale) {}

void EmptyFilter::SetupShaderProgram() {
  std::string fragment = GetFragmentShaderSource();
  if (external_texture_) fragment = ForExternalTexture(fragment);
  program_ = std::make_unique<ShaderProgram>();
  program_->Build(ShaderString::Get("texturedrawimagecoord.vsh"), fragment);
  drawer_.LookUp(*program_);
  uniforms_.clear();
}

int EmptyFilter::Uniform(const char* name) const {
  const auto known = uniforms_.find(name);
  if (known != uniforms_.end()) return known->second;
  const int location = program_->Uniform(name);
  if (location < 0) LOG(ERROR) << "The shader of filter type " << GetFilterType() << " has no uniform " << name;
  uniforms_.emplace(name, location);
  return location;
}

void EmptyFilter::SetFlip(const char* name, int mirrored) const {
  const float x = mirrored == 1 || mirrored == 3, y = mirrored == 2 || mirrored == 3;
  SetUniform(name, x, y, 1 - x, 1 - y);
}

void EmptyFilter::SetPicture(const RenderContext& context, bool is_on_screen) const {
  glUniform1f(program_->Uniform("flip"), is_on_screen);
  glUniform2f(program_->Uniform("sourceSize"), context.scaledWidth * pixel_scale_, context.scaledHeight * pixel_scale_);
}

std::string EmptyFilter::GetFragmentShaderSource() const { return ShaderString::Get(GetFragmentShaderName()); }

bool EmptyFilter::PrepareOnscreen(const FilterParameter&, const RenderContext&) {
  program_->Use();
  return true;
}

void EmptyFilter::PrepareOffscreen(const FilterParameter& parameter, const RenderContext& context) {
  const ScopedSingleDraw draw;
  PrepareOnscreen(parameter, context);
  if (draw.has_failed_job)
    LOG(ERROR) << "Filter type " << GetFilterType() << " lacks what its job should have found out";
}

void EmptyFilter::RenderTile(const FilterParameter& parameter, const RenderContext& context, const TileInfo& tile,
                             int target_width, int target_height, int x, int y, int width, int height) {
  program_->Use();  // others may have drawn since the filter was prepared
  const ScopedTextureBindings textures(GetTextures(parameter));
  SetPicture(context, true);
  drawer_.Draw(RectOf(tile), RectOf(x, y, width, height), target_width, target_height, tile.sourceTexture,
               MatrixOf(tile));
}

void EmptyFilter::RenderImage(const FilterParameter& parameter, const RenderContext& context, const TileInfo& tile,
                              OffscreenRenderer* target) {
  program_->Use();  // others may have drawn since the filter was prepared
  const ScopedTextureBindings textures(GetTextures(parameter));
  SetPicture(context, false);
  target->DrawTexture(drawer_, tile.sourceTexture, RectOf(tile), RectOf(0, 0, tile.width, tile.height), MatrixOf(tile));
}

void EmptyFilter::RenderTexture(const FilterParameter& parameter, uint32_t texture, int width, int height,
                                OffscreenRenderer* target, const std::optional<base::Matrix3x3>& matrix) {
  const RenderContext context = {0, width, height, width, height, width, height, texture};
  const TileInfo tile = {0, 0, width, height, texture, matrix};
  target->SetSize(width, height);
  RenderImage(parameter, context, tile, target);
}

FilterInfo EmptyFilterInfo() {
  return {MakeCreateFunction<EmptyFilter>(), {}, FilterParameterDescriptor(FilterType::kUnchanged, {})};
}

ScopedTextureBindings::ScopedTextureBindings(const std::vector<TextureBinding>& textures) : count_(textures.size()) {
  for (size_t i = 0; i < count_; ++i) {
    glActiveTexture(GL_TEXTURE1 + i);
    glBindTexture(GL_TEXTURE_2D, textures[i].texture);
    glUniform1i(textures[i].location, i + 1);
  }
}

ScopedTextureBindings::~ScopedTextureBindings() {
  for (size_t i = count_; i-- > 0;) {
    glActiveTexture(GL_TEXTURE1 + i);
    glBindTexture(GL_TEXTURE_2D, 0);
  }
}

}  // namespace brisel_mobile_tamm::filtering::filter
