/*
 * Cuts 0 to size into nearly equal bands, at most most_bands of them, and runs each as one task of
 * Halide's thread pool.
 */
#include "pipelines/runtime/run_bands.h"

#include <HalideRuntime.h>

#include <algorithm>
#include <cstdint>

void RunBands(int size, const std::function<void(int first, int end)>& band, int most_bands) {
  struct Work {
    int64_t size, bands;
    const std::function<void(int, int)>& band;

    // Ten elements in four bands start at 0, 2, 5 and 7.
    int First(int index) const { return size * index / bands; }
  };
  Work work{size, std::min(size, most_bands), band};
  const auto run = [](void*, int index, uint8_t* closure) {
    const Work& work = *reinterpret_cast<Work*>(closure);
    work.band(work.First(index), work.First(index + 1));
    return 0;
  };
  // This must be the default function: halide_do_par_for is replaced by one that calls RunBands()
  // and would recurse without end.
  halide_default_do_par_for(nullptr, run, 0, work.bands, reinterpret_cast<uint8_t*>(&work));
}
