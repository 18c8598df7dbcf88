#pragma once

#include <functional>
#include <vector>

#include "base/thread/job.h"

namespace brisel_mobile_tamm::base::thread {

// Runs band( first, end ) for one part of a whole.
class BandJob : public Job {
 public:
  BandJob(const std::function<void(int, int)>* band, int first, int end) : band_(band), first_(first), end_(end) {}
  void Run(void*) override { (*band_)(first_, end_); }

 private:
  const std::function<void(int, int)>* band_;
  int first_, end_;
};

// Splits 0 to size into that many parts of about one length, but none of them empty. The function stays the caller's.
std::vector<BandJob> SplitIntoBands(int size, int count, const std::function<void(int, int)>* band);

}  // namespace brisel_mobile_tamm::base::thread
