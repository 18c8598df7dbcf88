#include <benchmark/benchmark.h>
#include <malloc.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <map>
#include <set>
#include <string>
#include <type_traits>
#include <vector>

// The main of every benchmark program. Work() and Work_OpenCV() do the same on the same data: they become one line,
// with how many times as long ours takes.
namespace {

// Splits "Resize_OpenCV" with the argument 8 into what is done, "Resize/8", and by whom, "OpenCV" or "".
std::pair<std::string, std::string> SplitName(const benchmark::BenchmarkName& name) {
  const std::string& function = name.function_name;
  const size_t rival = std::min(function.find('_'), function.size());
  return {function.substr(0, rival) + (name.args.empty() ? "" : "/" + name.args),
          function.substr(std::min(rival + 1, function.size()))};
}

std::string ToText(double seconds) {
  const auto in = [seconds](double unit, const char* name) {
    char text[32];
    std::snprintf(text, sizeof(text), "%.4g %s", seconds / unit, name);
    return std::string(text);
  };
  return seconds >= 1e-3 ? in(1e-3, "ms") : seconds >= 1e-6 ? in(1e-6, "us") : in(1e-9, "ns");
}

// Version 1.8 of the library gave the words of a failure a new name and wants times with a unit, which 1.7 refuses.
template <typename Run, typename = void>
constexpr bool kHasUnits = true;
template <typename Run>
constexpr bool kHasUnits<Run, std::void_t<decltype(Run::error_message)>> = false;

template <typename Run>
std::string Failure(const Run& run) {
  if constexpr (kHasUnits<Run>) {
    return run.skip_message;
  } else {
    return run.error_message;
  }
}

class Table : public benchmark::BenchmarkReporter {
 public:
  bool ReportContext(const Context& context) override {
    const std::string program = context.executable_name;
    std::printf("\n%s\n", program.substr(program.rfind('/') + 1).c_str());
    return true;
  }

  // Gets all repetitions of a benchmark at once. The quickest counts: whatever else the machine does only adds to it.
  void ReportRuns(const std::vector<Run>& runs) override {
    const Run& first = runs.front();
    if (first.run_type == Run::RT_Aggregate) return;
    const auto [work, rival] = SplitName(first.run_name);
    double seconds = HUGE_VAL;
    for (const Run& run : runs) seconds = std::min(seconds, run.real_accumulated_time / run.iterations);
    if (const std::string failure = Failure(first); !failure.empty()) {
      std::printf("%-40s %s\n", first.benchmark_name().c_str(), failure.c_str());
    } else if (rival.empty()) {
      ours_[work] = seconds;
    } else {
      std::printf("%-40s %10s %10s %-18s %5.2f\n", work.c_str(), ToText(ours_[work]).c_str(), ToText(seconds).c_str(),
                  rival.c_str(), ours_[work] / seconds);
      compared_.insert(work);
    }
    std::fflush(stdout);
  }

  void Finalize() override {
    for (const auto& [work, seconds] : ours_) {
      if (!compared_.count(work)) std::printf("%-40s %10s\n", work.c_str(), ToText(seconds).c_str());
    }
  }

 private:
  std::map<std::string, double> ours_;
  std::set<std::string> compared_;
};

}  // namespace

int main(int argc, char** argv) {
  // Nobody's time should include the system handing out memory, which can take virtual machines seconds: the process
  // touches enough of it here and keeps it.
  mallopt(M_MMAP_MAX, 0);
  mallopt(M_TRIM_THRESHOLD, -1);
  constexpr size_t kBytes = 512 << 20;
  void* memory = std::malloc(kBytes);
  benchmark::DoNotOptimize(std::memset(memory, 1, kBytes));
  std::free(memory);

  std::string flags[] = {"--benchmark_min_warmup_time=0.05", "--benchmark_repetitions=3",
                         kHasUnits<Table::Run> ? "--benchmark_min_time=0.17s" : "--benchmark_min_time=0.17"};
  std::vector<char*> arguments(argv, argv + argc);
  for (std::string& flag : flags) arguments.insert(arguments.begin() + 1, flag.data());
  arguments.push_back(nullptr);
  argc += static_cast<int>(std::size(flags));
  argv = arguments.data();
  benchmark::Initialize(&argc, argv);
  if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
  Table table;
  benchmark::RunSpecifiedBenchmarks(&table);
}
