/*
 * Cuts a range into nearly equal bands and hands them to a processor as jobs.
 */
#include "base/thread/bands.h"

#include <algorithm>
#include <cstdint>

namespace brisel_mobile_tamm::base::thread {

std::vector<BandJob> SplitIntoBands(int size, int count, const std::function<void(int, int)>* band) {
  // A size of 0 still gives one job, with an empty range.
  count = std::max(1, std::min(size, count));
  std::vector<BandJob> jobs;
  for (int i = 0; i < count; ++i) {
    // Each end is the next start, so the bands leave no gap: 10 in 3 gives 0-3, 3-6 and 6-10. The
    // product is 64 bits wide because size times count may overflow an int.
    jobs.emplace_back(band, int64_t{size} * i / count, int64_t{size} * (i + 1) / count);
  }
  return jobs;
}

void Parallel::RunBands(int size, const std::function<void(int, int)>& band) const {
  if (!processor) return band(0, size);
  std::vector<BandJob> jobs = SplitIntoBands(size, job_count, &band);
  std::vector<Job*> list;
  for (BandJob& job : jobs) list.push_back(&job);
  // The jobs and their list are locals, so Process() must not return before all have run.
  processor->Process(list);
}

}  // namespace brisel_mobile_tamm::base::thread
