#pragma once

#include <map>
#include <memory>

#include "base/application_if.h"

namespace brisel_mobile_tamm::filtering::filter {

// What the filters of one type have in common while they live, such as their textures and what they computed of the
// picture: the same for all that ask the same host. A chain is a host of its own, since its picture is another. On the
// GL thread only.
template <class State>
std::shared_ptr<State> GetSharedState(ApplicationIF* application) {
  static auto& states = *new std::map<ApplicationIF*, std::weak_ptr<State>>;
  std::shared_ptr<State> state = states[application].lock();
  if (!state) {
    for (auto it = states.begin(); it != states.end();) it = it->second.expired() ? states.erase(it) : ++it;
    state = std::make_shared<State>(application);
    states[application] = state;
  }
  return state;
}

}  // namespace brisel_mobile_tamm::filtering::filter
