#include <benchmark/benchmark.h>

#include "base/image/imgproc/resample.h"
#include "base/port/system.h"
#include "filtering/filter/fake_application_if.h"
#include "filtering/gradedit/grad_edit_graph.h"
#include "filtering/gradedit/graph_run.h"
#include "filtering/gradedit/parallel_job_processor.h"

// The tone map of a photo, with 1 and 8 threads.
namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph {
namespace {

using namespace base::image::imgproc;

class ToneMapBench {
 public:
  ToneMapBench(int width, int height, int threads, bool keeps_solution) : threads_(threads) {
    auto photo = std::make_shared<PixelStorage>(width, height, 1, ElementType::kUint8);
    for (int64_t i = 0; i < int64_t{width} * height; ++i) photo->Pixel(0, 0)[i] = i * 7919 % 4093 * 255 / 4092;
    const auto fitted = [&](int limit) {
      auto image = std::make_shared<PixelStorage>();
      DownscalePixelStorage(*photo, limit, int64_t{limit} * height / width, 5, image.get());
      return image;
    };
    graph_ = BuildGradEditGraph(&host_, threads, &views_, keeps_solution, 512, 512, photo, fitted(1200), fitted(512));
  }

  void Run(const GraphParameter& parameter) {
    graph_->PropagateParameter(parameter);
    benchmark::DoNotOptimize(Evaluate(graph_.get(), threads_, &processor_).get());
  }

 private:
  const int threads_;
  const ScratchMemory scratch_;
  filter::FakeApplicationIF host_;
  parallel::ParallelSynchonizedQVXJobProcessor processor_{&host_};
  ViewRegistry views_;
  std::shared_ptr<FilterBase2> graph_;
};

void WholeToneMap(benchmark::State& state) {
  ToneMapBench bench(3000, 2000, state.range(0), false);
  int moves = 0;
  for (auto _ : state) bench.Run({"blackpoint", ++moves % 20 * 0.001f});
}

void BlackPointOfAPreview(benchmark::State& state) {
  ToneMapBench bench(1600, 1200, state.range(0), true);
  int moves = 0;
  for (auto _ : state) bench.Run({"blackpoint", ++moves % 20 * 0.001f});
}

BENCHMARK(WholeToneMap)->Arg(1)->Arg(8)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(BlackPointOfAPreview)->Arg(1)->Arg(8)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace brisel_mobile_tamm::filtering::gradedit_backend::filtergraph
