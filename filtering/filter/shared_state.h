#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <tuple>

#include "base/application_if.h"
#include "filtering/filter/filter_job_mutex.h"
#include "filtering/filter/render_context.h"

namespace brisel_mobile_tamm::filtering::filter {

// For EmptyFilter::InvalidateCache: a higher one starts with states of its own.
inline std::atomic<int32_t> picture_generation{0};

// Host, generation, picture, its width and height, and whether it is a thumbnail.
using SharedStateKey = std::tuple<ApplicationIF*, int32_t, uint64_t, int32_t, int32_t, bool>;

template <class State>
std::shared_ptr<State> FindSharedState(const SharedStateKey& key) {
  static auto& states = *new std::map<SharedStateKey, std::weak_ptr<State>>;
  {
    const std::lock_guard<std::mutex> lock(FilterJobMutex);
    if (auto state = states[key].lock()) return state;
    for (auto it = states.begin(); it != states.end();) it = it->second.expired() ? states.erase(it) : ++it;
  }
  // It may ask the host for pictures. Nobody else makes the same one meanwhile: a host's filters draw on one thread.
  const auto state = std::make_shared<State>(std::get<0>(key));
  const std::lock_guard<std::mutex> lock(FilterJobMutex);
  states[key] = state;
  return state;
}

// What the filters of one type have in common while they draw the same picture of the same host in the same size: what
// they load, compute and upload for it. A chain is a host of its own, which may draw on a thread of its own, and
// thumbnails have a state of their own.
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
