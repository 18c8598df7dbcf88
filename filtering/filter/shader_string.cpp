#include "filtering/filter/shader_string.h"

#include <algorithm>
#include <set>
#include <utility>

#include "base/strings/string_printf.h"

namespace brisel_mobile_tamm::filtering::filter {
namespace {

// Shaders that no filter of ours asks for: what each makes of a colour c, between strength 0 (nothing) and 1.
constexpr std::pair<const char*, const char*> kLines[] = {
    {"brush.fsh", "c = lift(c, 1.0 + strength);"},
    {"chroma_trix.fsh", "c = mix(vec3(dot(c, kLuma)), c, 1.0 + strength);"},
    {"colorsqueeze.fsh", "c = mix(c, vec3(mean(c)), strength);"},
    {"dehazing.fsh", "c = (c - 0.5 * strength * smallest(c)) / (1.0 - 0.5 * strength * smallest(c));"},
    {"film.fsh", "c = mix(c, 0.05 + 0.9 * c, strength);"},
    {"film_internal.fsh", "c = mix(c, smoothstep(0.0, 1.0, c), strength);"},
    {"hdr.fsh", "c = lift(c, 1.0 + strength * (0.5 - mean(c)));"},
    {"lut.fsh", "c = mix(c, curve(lookupTexture, c), strength);"},
    {"raw_adjustments.fsh", "c *= exp2(strength);"},
    {"selection_control_point.fsh", "c = mix(c, vec3(1.0, 0.0, 0.0), strength);"},
    {"tuneimage.fsh", "c = lift(c, exp2(strength));"},
};

constexpr char kLineFrame[] = R"glsl(#include <filter.fsh>
uniform sampler2D lookupTexture;
uniform float strength;

void main() {
  vec4 source = texture2D(sourceTexture, textureCoord);
  vec3 c = source.rgb;
  %s
  gl_FragColor = vec4(c, source.a);
}
)glsl";

// Takes the meaning from every "#" in comments: neither we nor the driver must act on a directive there.
void DefuseComments(const std::string& open, const std::string& close, std::string* text) {
  size_t start = 0;
  while ((start = text->find(open, start)) != std::string::npos) {
    const size_t end = std::min(text->find(close, start + open.size()), text->size());
    std::replace(text->begin() + start, text->begin() + end, '#', '$');
    start = end;
  }
}

}  // namespace

std::string ShaderString::Get(const std::string& name) {
  return Preprocess(name, [](const std::string& part) {
    for (const auto& [line_name, line] : kLines) {
      if (part == line_name) return base::StringPrintf(kLineFrame, line);
    }
    auto source = kSources.find(part);
    return source == kSources.end() ? std::string() : std::string(source->second);
  });
}

std::string ShaderString::Preprocess(const std::string& name, const Loader& load) {
  std::set<std::string> loaded;
  auto load_once = [&](const std::string& part) {
    if (!loaded.insert(part).second) return std::string();
    std::string text = load(part);
    DefuseComments("/*", "*/", &text);
    DefuseComments("//", "\n", &text);
    return text;
  };

  std::string text = load_once(name);
  size_t include = 0;
  while ((include = text.find("#include", include)) != std::string::npos) {
    const size_t open = text.find('<', include);
    const size_t close = open == std::string::npos ? open : text.find('>', open);
    if (close == std::string::npos || close == open + 1) break;
    const std::string part = text.substr(open + 1, close - open - 1);
    text.replace(include, close + 1 - include, load_once(part));
  }
  return text;
}

}  // namespace brisel_mobile_tamm::filtering::filter
