#include "filtering/filter/shader_string.h"

#include <algorithm>
#include <set>

namespace brisel_mobile_tamm::filtering::filter {
namespace {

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
