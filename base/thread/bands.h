#pragma once

#include <functional>
#include <vector>

#include "base/thread/job.h"
#include "base/thread/job_processor.h"

namespace brisel_mobile_tamm::base::thread {

// Runs band( first, end ) for one part of a whole. The function stays the caller's.
class BandJob : public Job {
 public:
  BandJob(const std::function<void(int, int)>* band, int first, int end) : band_(band), first_(first), end_(end) {}
  void Run(void*) override { (*band_)(first_, end_); }

 private:
  const std::function<void(int, int)>* band_;
  int first_, end_;
};

// Splits 0 to size into that many parts, or fewer if they would be empty.
std::vector<BandJob> SplitIntoBands(int size, int count, const std::function<void(int, int)>* band);

// Into how many jobs work is split, and who runs them. Without a processor all is one, on the calling thread.
struct Parallel {
  void RunBands(int size, const std::function<void(int, int)>& band) const;

  int job_count = 1;
  JobProcessor* processor = nullptr;
};

}  // namespace brisel_mobile_tamm::base::thread
