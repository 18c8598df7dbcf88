/*
 * Makes the one registry on first use and never destroys it.
 */
#include "base/port/flag_registry.h"

namespace brisel_mobile_tamm::base {

FlagRegistry& FlagRegistry::GetInstance() {
  static auto* registry = new FlagRegistry;
  return *registry;
}

}  // namespace brisel_mobile_tamm::base
