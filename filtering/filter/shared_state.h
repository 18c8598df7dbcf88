#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <tuple>

#include "base/application_if.h"
#include "filtering/filter/render_context.h"

namespace brisel_mobile_tamm::filtering::filter {

// For EmptyFilter::InvalidateCache: a higher one starts with states of its own.
inline int32_t picture_generation = 0;

// Host, generation, picture, its width and height, and whether it is a thumbnail.
using SharedStateKey = std::tuple<ApplicationIF*, int32_t, uint64_t, int32_t, int32_t, bool>;

template <class State>
std::shared_ptr<State> FindSharedState(const SharedStateKey& key) {
  static auto& states = *new std::map<SharedStateKey, std::weak_ptr<State>>;
  std::shared_ptr<State> state = states[key].lock();
  if (!state) {
    for (auto it = states.begin(); it != states.end();) it = it->second.expired() ? states.erase(it) : ++it;
    state = std::make_shared<State>(std::get<0>(key));
    states[key] = state;
  }
  return state;
}

// What the filters of one type have in common while they draw the same picture of the same host in the same size: what
// they load, compute and upload for it. A chain is a host of its own, and thumbnails have a state of their own. On the
// GL thread only.
//
// A filter asks for it at the start of each PrepareOnscreen and keeps it until the next:
//
//   state_ = GetSharedState<State>(application_if_, context);
//
// So there is nothing to forget when the picture changes: the filter then has another state, made by
// State( application ), and the old one goes with the last filter that keeps it.
template <class State>
std::shared_ptr<State> GetSharedState(ApplicationIF* application, const RenderContext& context) {
  return FindSharedState<State>({application, picture_generation, context.picture, context.hundredPercentWidth,
                                 context.hundredPercentHeight, GetRenderScaleMode() == kRenderScaleSmall});
}

// For what doesn't depend on the size: all that draw the same picture of the same host have it in common.
template <class State>
std::shared_ptr<State> GetStateOfPicture(ApplicationIF* application, const RenderContext& context) {
  return FindSharedState<State>({application, picture_generation, context.picture, 0, 0, false});
}

}  // namespace brisel_mobile_tamm::filtering::filter
