#include <android/log.h>

#include <cerrno>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <deque>
#include <mutex>
#include <new>

#include "platform/linux/log_lines.h"

#define EXPORT __attribute__((visibility("default")))

// The desktop has no log daemon, so the newest lines stay here for those who ask.
namespace {

constexpr size_t kMostLines = 1000;

struct Lines {
  std::mutex mutex;
  std::deque<std::string> lines;
};

// Never destroyed: threads log until the process ends.
Lines& Kept() {
  static auto* lines = new Lines;
  return *lines;
}

// The library writes its own lines, tagged "native", to standard error itself. Those of the generated pipelines are
// shown when somebody asks for everything.
bool IsShown(const char* tag) {
  static const char* level = std::getenv("QUILLMARK_LOG");
  return level && std::strcmp(level, "0") == 0 && std::strcmp(tag, "native") != 0;
}

}  // namespace

std::vector<std::string> TakeLogLines() {
  Lines& kept = Kept();
  std::lock_guard<std::mutex> lock(kept.mutex);
  std::vector<std::string> lines(kept.lines.begin(), kept.lines.end());
  kept.lines.clear();
  return lines;
}

extern "C" EXPORT int __android_log_write(int priority, const char* tag, const char* text) try {
  const std::string line = std::to_string(priority) + " " + tag + " " + text;
  if (IsShown(tag)) std::fprintf(stderr, "%s\n", line.c_str());
  Lines& kept = Kept();
  std::lock_guard<std::mutex> lock(kept.mutex);
  kept.lines.push_back(line);
  if (kept.lines.size() > kMostLines) kept.lines.pop_front();
  return 1;
} catch (const std::bad_alloc&) {
  return -ENOMEM;
}

extern "C" EXPORT int __android_log_print(int priority, const char* tag, const char* format, ...) {
  char text[1024];
  va_list arguments;
  va_start(arguments, format);
  std::vsnprintf(text, sizeof text, format, arguments);
  va_end(arguments);
  return __android_log_write(priority, tag, text);
}
