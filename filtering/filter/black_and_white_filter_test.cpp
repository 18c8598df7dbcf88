#include <gtest/gtest.h>

#include <array>

#include "filtering/filter/filter_testing.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

using BlackAndWhiteFilter = FilterTest;

TEST_F(BlackAndWhiteFilter, ShaderGivesTheseColours) {
  ShaderCheck check{"bwconversiononscreen.fsh",
                    9,
                    9,
                    {200, 120, 60},
                    {},
                    {{"contrastAndStyleLookupTexture", IdentityCurve()}, {"grainLookupTexture", PlainAlpha(178)}}};
  ExpectNear({150, 150, 150}, check.Middle(), "no glass");
  check.uniforms["color"] = {3.4f, -0.2f, -0.2f};
  check.uniforms["filterStrength"] = {1};
  ExpectNear({163, 163, 163}, check.Middle(), "red glass");
  check.colour = {60, 120, 200};
  ExpectNear({70, 70, 70}, check.Middle(), "a sky behind red glass");
  check.colour = {128, 128, 128};
  check.uniforms = {{"grainStrength", {1}}};
  ExpectNear({151, 151, 151}, check.Middle(), "grain on screen");
  check.shader = "bwconversionoffscreen.fsh";
  ExpectNear({152, 152, 152}, check.Middle(), "grain off screen");

  // Which of a row's greys a pixel takes: only that one is lit.
  check.shader = "bwconversiononscreen.fsh";
  check.width = check.height = 21;
  check.colour = {0, 0, 0};
  for (const auto& [x, y, column] : {std::array{0, 0, 36}, {10, 20, 2}}) {
    TextureForCheck lit{256, 1, Pixels(256 * 4), GL_NEAREST};
    lit.rgba[column * 4 + 3] = 255;
    check.textures["grainLookupTexture"] = lit;
    EXPECT_GE(check.At(x, y)[0], 31) << x;  // half of it; a neighbour's alone would give 25
  }
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
