#pragma once

#include <set>
#include <string>

namespace brisel_mobile_tamm::base {

// Named switches that a build or a test sets; the product itself sets none.
class FlagRegistry {
 public:
  static FlagRegistry& GetInstance();

  bool HasFlag(const std::string& name) const { return flags_.count(name) != 0; }
  void SetFlagForTesting(const std::string& name, bool is_set) {
    if (is_set) {
      flags_.insert(name);
    } else {
      flags_.erase(name);
    }
  }

 private:
  std::set<std::string> flags_;
};

}  // namespace brisel_mobile_tamm::base
