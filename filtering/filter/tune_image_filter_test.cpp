#include <gtest/gtest.h>

#include "filtering/filter/filter_testing.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using TuneImageFilter = FilterTest;

TEST_F(TuneImageFilter, ShaderGivesTheseColours) {
  const struct {
    Rgb colour;
    TextureForCheck surroundings;
    Uniforms uniforms;
    Rgb result;
  } checks[] = {
      {{100, 150, 200}, Plain(80, 105, 130), {}, {100, 150, 200}},
      {{60, 80, 100}, Plain(170, 180, 190), {{"smartContrast", {1}}}, {83, 108, 131}},
      {{210, 190, 160}, Plain(80, 70, 60), {{"smartContrast", {1}}}, {191, 164, 130}},
      {{40, 50, 60}, Plain(0, 0, 0), {{"shadows", {1}}}, {69, 83, 97}},
      {{220, 230, 240}, Plain(0, 0, 0), {{"highlights", {-1}}}, {190, 207, 225}},
      {{120, 100, 80}, Plain(0, 0, 0), {{"saturation", {1.5f}}}, {127, 98, 70}},
  };
  for (const auto& c : checks) {
    ShaderCheck check{"tuneimage2.fsh", 9, 9, c.colour, {{"saturation", {1}}}, {}};
    AddStructure(StraightStructure(), &check);
    check.textures["blurredPreviewTexture"] = c.surroundings;
    check.textures["contrastAndBrightnessLookupTexture"] = IdentityCurve();
    for (const auto& [name, value] : c.uniforms) check.uniforms[name] = value;
    ExpectNear(c.result, check.Middle(), "tune " + std::to_string(c.colour[0]));
  }
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
