#include "filtering/filter/shader_string.h"

#include <gtest/gtest.h>

#include "filtering/filter/shader_checks.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

TEST(ShaderString, ResolvesIncludesOnceAndNotInComments) {
  const std::map<std::string, std::string> files = {
      {"self", "a\n#include <self>\nb"},
      {"twice", "#include <x>#include <x>"},
      {"x", "X"},
      {"comments", "/* #include <x>\n# */ // #include <x>\n#include <x>"},
      {"open", "#include <x"},
      {"unknown", "1#include <none>2"},
  };
  auto preprocess = [&files](const std::string& name) {
    return ShaderString::Preprocess(
        name, [&files](const std::string& part) { return files.count(part) ? files.at(part) : std::string(); });
  };
  EXPECT_EQ(preprocess("self"), "a\n\nb");
  EXPECT_EQ(preprocess("twice"), "X");
  EXPECT_EQ(preprocess("comments"), "/* $include <x>\n$ */ // $include <x>\nX");
  EXPECT_EQ(preprocess("open"), "#include <x");
  EXPECT_EQ(preprocess("unknown"), "12");
  EXPECT_EQ(ShaderString::Get("no such shader"), "");
}

TEST(ShaderString, HasShadersThatNoFilterAsksFor) {
  const base::opengles2::GlForTesting gl;
  for (const char* name :
       {"brush.fsh", "chroma_trix.fsh", "colorsqueeze.fsh", "dehazing.fsh", "film.fsh", "film_internal.fsh", "hdr.fsh",
        "lut.fsh", "raw_adjustments.fsh", "selection_control_point.fsh", "tuneimage.fsh"}) {
    base::opengles2::ShaderProgram program;
    EXPECT_TRUE(program.Build(ShaderString::Get("texturedrawimagecoord.vsh"), ShaderString::Get(name))) << name;
  }
  ShaderCheck check{"raw_adjustments.fsh", 9, 9, {50, 60, 70}, {{"strength", {1}}}, {}};
  ExpectNear({100, 120, 140}, check.Middle(), "one stop more");
}

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::filter
