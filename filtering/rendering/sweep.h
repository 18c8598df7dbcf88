#pragma once

#include <vector>

#include "base/thread/worker_thread_pool.h"

namespace brisel_mobile_tamm::filtering::rendering {

enum class Direction { kRight, kDown, kLeft, kUp };
constexpr Direction kAllDirections[] = {Direction::kRight, Direction::kDown, Direction::kLeft, Direction::kUp};

// Calls function( x, y, index ) for each pixel, the rows shared among the cores. Each band has its own copy of the
// function, whose captures then stay in registers: what the function writes could otherwise change them.
template <class Function>
void ForEachPixel(int width, int height, base::thread::WorkerThreadPool* pool, const Function& function) {
  pool->RunBands(height, [&](int first, int end) {
    const Function own_function = function;
    const int own_width = width;
    size_t index = size_t{1} * own_width * first;
    for (int y = first; y < end; ++y) {
      for (int x = 0; x < own_width; ++x) own_function(x, y, index++);
    }
  });
}

// Some rows together: a pixel waits for the one before it, but not for those of other rows.
template <int kRows, class Begin, class Step>
void SweepRows(int start, int way, int width, int y, const Begin& begin, const Step step) {
  decltype(begin(0, 0)) states[kRows];
  for (int row = 0; row < kRows; ++row) states[row] = begin(start, y + row);
  for (int i = 0, x = start; i < width; ++i, x += way) {
    for (int row = 0; row < kRows; ++row) step(x, y + row, &states[row]);
  }
}

// Runs a state along every row or column of a picture: begin( x, y ) makes it at the line's first pixel, step( x, y,
// &state ) is called for each pixel, the first included. Lines are shared among the cores. Columns advance together,
// row by row, as the memory lies. As above, each band has its own copy of the step.
template <class Begin, class Step>
void Sweep(Direction direction, int width, int height, base::thread::WorkerThreadPool* pool, const Begin& begin,
           const Step& step) {
  const bool forward = direction == Direction::kRight || direction == Direction::kDown;
  if (direction == Direction::kRight || direction == Direction::kLeft) {
    const int start = forward ? 0 : width - 1, way = forward ? 1 : -1;
    pool->RunBands(height, [&](int first, int end) {
      int y = first;
      for (; y + 4 <= end; y += 4) SweepRows<4>(start, way, width, y, begin, step);
      for (; y < end; ++y) SweepRows<1>(start, way, width, y, begin, step);
    });
  } else {
    pool->RunBands(width, [&](int first, int end) {
      std::vector<decltype(begin(0, 0))> states;
      for (int x = first; x < end; ++x) states.push_back(begin(x, forward ? 0 : height - 1));
      const Step own_step = step;
      auto* const all_states = states.data();
      for (int i = 0; i < height; ++i) {
        const int y = forward ? i : height - 1 - i;
        for (int x = first; x < end; ++x) own_step(x, y, &all_states[x - first]);
      }
    });
  }
}

}  // namespace brisel_mobile_tamm::filtering::rendering
