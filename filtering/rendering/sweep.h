#pragma once

#include <algorithm>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

#include "base/port/system.h"
#include "base/thread/condition.h"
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

// Each core has its rows here too, which it finds in its cache from sweep to sweep. It takes the states of a strip of
// columns over as soon as the core before it has done with them. Bands and their rows are counted from where the sweep
// begins.
template <class Begin, class Step>
void SweepColumns(bool forward, int width, int height, base::thread::WorkerThreadPool* pool, const Begin& begin,
                  const Step& step) {
  using State = decltype(begin(0, 0));
  struct Strip {
    std::atomic<int> swept_rows{0};
    std::vector<State> states;
  };
  const int cores = base::GetCpuCount(), bands = std::clamp(height, 1, cores);
  const int strip_width = (cores > 1 ? width / (4 * cores) : width) + 1;  // narrow enough that none waits long at first
  std::vector<Strip> strips((width + strip_width - 1) / strip_width);
  std::vector<std::atomic<bool>> begun(bands);
  base::thread::Condition swept;
  const auto sweep_band = [&](const auto& sweep_band, int band) -> void {
    if (begun[band].exchange(true)) return;
    const Step own_step = step;
    const int first = int64_t{height} * band / bands, end = int64_t{height} * (band + 1) / bands;
    for (int left = 0; left < width; left += strip_width) {
      Strip& strip = strips[left / strip_width];
      const int right = std::min(left + strip_width, width);
      const auto is_free = [&] { return strip.swept_rows == first; };
      if (!swept.WaitBriefly(is_free)) {
        for (int before = 0; before < band; ++before) sweep_band(sweep_band, before);  // its core may be busy elsewhere
        swept.Wait(is_free);
      }
      std::vector<State> states = strip.states;  // its own, since neighbours in memory slow each other down
      for (int x = left; band == 0 && x < right; ++x) states.push_back(begin(x, forward ? 0 : height - 1));
      State* const all_states = states.data();
      for (int i = first; i < end; ++i) {
        const int y = forward ? i : height - 1 - i;
        for (int x = left; x < right; ++x) own_step(x, y, &all_states[x - left]);
      }
      strip.states = std::move(states);
      strip.swept_rows = end;
      swept.Notify();
    }
  };
  pool->RunBands(bands, [&](int i, int) { sweep_band(sweep_band, forward ? i : bands - 1 - i); });
}

// Runs a state along every row or column of a picture: begin( x, y ) makes it at the line's first pixel, step( x, y,
// &state ) is called for each pixel, the first included. As above, each band has its own copy of the step.
template <class Begin, class Step>
void Sweep(Direction direction, int width, int height, base::thread::WorkerThreadPool* pool, const Begin& begin,
           const Step& step) {
  const bool forward = direction == Direction::kRight || direction == Direction::kDown;
  if (direction == Direction::kDown || direction == Direction::kUp) {
    return SweepColumns(forward, width, height, pool, begin, step);
  }
  const int start = forward ? 0 : width - 1, way = forward ? 1 : -1;
  pool->RunBands(height, [&](int first, int end) {
    int y = first;
    for (; y + 4 <= end; y += 4) SweepRows<4>(start, way, width, y, begin, step);
    for (; y < end; ++y) SweepRows<1>(start, way, width, y, begin, step);
  });
}

}  // namespace brisel_mobile_tamm::filtering::rendering
