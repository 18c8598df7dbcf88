#include <HalideRuntime.h>
#include <android/log.h>

#include <atomic>
#include <cstdarg>
#include <cstdio>
#include <functional>

#include "pipelines/runtime/run_bands.h"

namespace {

void ReportError(const char* format, ...) {
  char message[1024];  // as much as a log line holds; there may be no other memory left
  va_list arguments;
  va_start(arguments, format);
  std::vsnprintf(message, sizeof message, format, arguments);
  va_end(arguments);
  halide_error(nullptr, message);
}

}  // namespace

// What the runtime leaves to the program: its own versions of these functions are weak.
extern "C" {

void halide_print(void*, const char* message) { __android_log_print(ANDROID_LOG_INFO, "halide", "%s", message); }

// Returns, so that the pipeline hands its code to the caller. The runtime's version would end the process. Halide adds
// $0 to names such as f1, which look like its own.
void halide_error(void* user_context, const char* message) {
  char text[1024];
  size_t length = 0;
  while (*message && length < sizeof text - 1) {
    if (message[0] == '$' && message[1] == '0') {
      message += 2;
    } else {
      text[length++] = *message++;
    }
  }
  text[length] = 0;
  halide_print(user_context, text);
}

// Threads take bands of neighbouring tasks. The runtime's version hands them out one by one, and getting the next takes
// as long as a good part of a row.
int halide_do_par_for(void* user_context, halide_task_t task, int min, int size, uint8_t* closure) {
  constexpr int kMostBands = 256;
  std::atomic<int> error{0};
  const auto run_band = [&](int first, int end) {
    for (int i = first; i < end && !error; ++i) {
      if (const int code = task(user_context, min + i, closure)) error = code;
    }
  };
  RunBands(size, std::cref(run_band), kMostBands);  // the lambda itself would need memory
  return error;
}

// The rest only differs in the wording.

int halide_error_buffer_argument_is_null(void*, const char* buffer) {
  ReportError("Buffer argument %s is NULL", buffer);
  return halide_error_code_buffer_argument_is_null;
}

int halide_error_out_of_memory(void*) {
  ReportError("Out of memory (halide_malloc returned NULL)");
  return halide_error_code_out_of_memory;
}

// The pipelines pass the dimension first, whatever the header says.
int halide_error_explicit_bounds_too_small(void*, const char* dimension, const char* stage, int min_bound,
                                           int max_bound, int min_required, int max_required) {
  ReportError("Bounds given for %s in %s (from %d to %d) do not cover required region (from %d to %d)", dimension,
              stage, min_bound, max_bound, min_required, max_required);
  return halide_error_code_explicit_bounds_too_small;
}
}
