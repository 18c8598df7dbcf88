#pragma once

#include <vector>

#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::filtering::rendering {

enum class Direction { kRight, kDown, kLeft, kUp };
constexpr Direction kAllDirections[] = {Direction::kRight, Direction::kDown, Direction::kLeft, Direction::kUp};

// Runs a state along every row or column of a picture: begin( x, y ) makes it at the line's first pixel, step( x, y,
// &state ) is called for each pixel, the first included. Lines are shared among the cores. Columns advance together,
// row by row, as the memory lies.
template <class Begin, class Step>
void Sweep(Direction direction, int width, int height, base::thread::WorkerThreadPool* pool, const Begin& begin,
           const Step& step) {
  const bool forward = direction == Direction::kRight || direction == Direction::kDown;
  if (direction == Direction::kRight || direction == Direction::kLeft) {
    pool->RunBands(height, [&](int first, int end) {
      for (int y = first; y < end; ++y) {
        auto state = begin(forward ? 0 : width - 1, y);
        for (int i = 0; i < width; ++i) step(forward ? i : width - 1 - i, y, &state);
      }
    });
  } else {
    pool->RunBands(width, [&](int first, int end) {
      std::vector<decltype(begin(0, 0))> states;
      for (int x = first; x < end; ++x) states.push_back(begin(x, forward ? 0 : height - 1));
      for (int i = 0; i < height; ++i) {
        const int y = forward ? i : height - 1 - i;
        for (int x = first; x < end; ++x) step(x, y, &states[x - first]);
      }
    });
  }
}

}  // namespace brisel_mobile_tamm::filtering::rendering
