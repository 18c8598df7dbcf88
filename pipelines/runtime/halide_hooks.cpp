#include <HalideRuntime.h>
#include <android/log.h>

#include <algorithm>
#include <string>

// What the runtime leaves to the program: its own versions of these functions are weak.
extern "C" {

void halide_print(void*, const char* message) { __android_log_print(ANDROID_LOG_INFO, "halide", "%s", message); }

// Returns, so that the pipeline hands its code to the caller. The runtime's version would end the process. Halide adds
// $0 to names such as f1, which look like its own.
void halide_error(void* user_context, const char* message) {
  std::string text = message;
  for (size_t at; (at = text.find("$0")) != text.npos;) text.erase(at, 2);
  halide_print(user_context, text.c_str());
}

// Threads take bands of neighbouring tasks. The runtime's version hands them out one by one, and getting the next takes
// as long as a good part of a row.
int halide_do_par_for(void* user_context, halide_task_t task, int min, int size, uint8_t* closure) {
  constexpr int64_t kMostBands = 256;
  struct Work {
    int64_t size, bands;
    halide_task_t task;
    int min;
    uint8_t* closure;

    int First(int band) const { return min + size * band / bands; }
  };
  Work work{size, std::min<int64_t>(size, kMostBands), task, min, closure};
  const auto run_band = [](void* user_context, int band, uint8_t* closure) {
    const Work& work = *reinterpret_cast<Work*>(closure);
    int error = 0;
    for (int i = work.First(band); i < work.First(band + 1) && !error; ++i) {
      error = work.task(user_context, i, work.closure);
    }
    return error;
  };
  return halide_default_do_par_for(user_context, run_band, 0, work.bands, reinterpret_cast<uint8_t*>(&work));
}

// The rest only differs in the wording.

int halide_error_buffer_argument_is_null(void* user_context, const char* buffer) {
  halide_error(user_context, (std::string("Buffer argument ") + buffer + " is NULL").c_str());
  return halide_error_code_buffer_argument_is_null;
}

int halide_error_out_of_memory(void* user_context) {
  halide_error(user_context, "Out of memory (halide_malloc returned NULL)");
  return halide_error_code_out_of_memory;
}

// The pipelines pass the dimension first, whatever the header says.
int halide_error_explicit_bounds_too_small(void* user_context, const char* dimension, const char* stage, int min_bound,
                                           int max_bound, int min_required, int max_required) {
  const auto range = [](int from, int to) {
    return " (from " + std::to_string(from) + " to " + std::to_string(to) + ")";
  };
  halide_error(user_context,
               (std::string("Bounds given for ") + dimension + " in " + stage + range(min_bound, max_bound) +
                " do not cover required region" + range(min_required, max_required))
                   .c_str());
  return halide_error_code_explicit_bounds_too_small;
}
}
