/*
 * Builds a log line in a stream and emits it from the destructor, when everything chained on with
 * << has arrived. Severities below 0 are dropped, the Android log gets the rest, and standard
 * error those from the level in QUILLMARK_LOG up. RawLog formats on the stack instead and goes to
 * standard error alone, whatever that level is.
 */
#include "base/port/logging.h"

#include <android/log.h>
#include <unistd.h>

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <cstring>

namespace brisel_mobile_tamm::base {
namespace {

const char* BaseName(const char* path) {
  const char* slash = std::strrchr(path, '/');
  return slash ? slash + 1 : path;
}

int AndroidPriority(int severity) {
  constexpr int kPriorities[] = {ANDROID_LOG_FATAL, ANDROID_LOG_ERROR, ANDROID_LOG_WARN,
                                 ANDROID_LOG_INFO,  ANDROID_LOG_DEBUG, ANDROID_LOG_VERBOSE};
  // Clamping keeps the index within 0 to 5; INFO gives 3 - 0 = 3, ANDROID_LOG_INFO.
  return kPriorities[FATAL - std::clamp<int>(severity, -2, FATAL)];
}

// The least severity that is shown on standard error. The Android log gets everything.
int LeastShown() {
  static const char* level = std::getenv("QUILLMARK_LOG");
  // atoi() makes 0, which is INFO, of text that is no number.
  return level ? std::atoi(level) : INFO;
}

}  // namespace

LogMessage::LogMessage(const char* path, int line, const char* tag, int severity)
    : base_name_(BaseName(path)), line_(line), tag_(tag), severity_(severity) {}

LogMessage::~LogMessage() { Write(); }

LogMessageFatal::~LogMessageFatal() {
  Write();
  // Write() has already aborted at FATAL; this keeps the promise of [[noreturn]] visible to the
  // compiler.
  std::abort();
}

void LogMessage::Write() {
  if (severity_ < 0) return;
  std::string text = base_name_ + ":" + std::to_string(line_) + " " + stream_.str() + "\n";
  __android_log_write(AndroidPriority(severity_), tag_.c_str(), text.c_str());
  if (severity_ >= LeastShown()) std::fprintf(stderr, "%s : %s", tag_.c_str(), text.c_str());
  if (severity_ >= FATAL) {
    __android_log_write(ANDROID_LOG_FATAL, tag_.c_str(), "terminating.\n");
    std::abort();
  }
}

void RawLog(int severity, const char* path, int line, const char* format, ...) {
  if (severity < 0) return;
  char text[1024];
  int prefix = std::snprintf(text, sizeof text, "[%s : %d] RAW: ", BaseName(path), line);
  if (prefix < 0) return;
  size_t length = prefix;
  if (length < sizeof text) {
    va_list arguments;
    va_start(arguments, format);
    int rest = std::vsnprintf(text + length, sizeof text - length, format, arguments);
    va_end(arguments);
    if (rest < 0) return;
    // vsnprintf answers the full length even when it cuts the text, so the sum may exceed the
    // buffer and is bounded again for write().
    length += rest;
  }
  // Nobody is left to tell when standard error itself can't be written.
  [[maybe_unused]] ssize_t written = write(STDERR_FILENO, text, std::min(length, sizeof text));
  if (severity >= FATAL) std::abort();
}

}  // namespace brisel_mobile_tamm::base
