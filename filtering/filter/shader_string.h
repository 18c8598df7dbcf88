#pragma once

#include <functional>
#include <map>
#include <string>

namespace brisel_mobile_tamm::filtering::filter {

// The shaders that are built into the library, by file name. Those that a filter draws with stand beside it, where the
// build collects them.
class ShaderString {
 public:
  // The shader with its "#include <name>" lines replaced by those shaders, each at most once. An unknown name is empty.
  static std::string Get(const std::string& name);

  using Loader = std::function<std::string(const std::string& name)>;
  static std::string Preprocess(const std::string& name, const Loader& load);

 private:
  // Never destroyed: another thread may still save a photo when the process ends.
  static const std::map<std::string, const char*>& kSources;
};

}  // namespace brisel_mobile_tamm::filtering::filter
