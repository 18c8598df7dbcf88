#include <android/log.h>

#include <cstdarg>
#include <cstdio>
#include <cstdlib>

// The desktop has no log daemon to read, so what would go there is kept for those who ask: QUILLMARK_LOG names the
// least priority that is shown on standard error (4 information, 5 warnings, 6 errors).
static int LeastPriority() {
  const char* level = std::getenv("QUILLMARK_LOG");
  return level ? std::atoi(level) : ANDROID_LOG_FATAL + 1;
}

extern "C" __attribute__((visibility("default"))) int __android_log_write(int priority, const char* tag,
                                                                          const char* text) {
  static const int least = LeastPriority();
  if (priority >= least) std::fprintf(stderr, "%d %s %s\n", priority, tag, text);
  return 1;
}

extern "C" __attribute__((visibility("default"))) int __android_log_print(int priority, const char* tag,
                                                                          const char* format, ...) {
  char text[1024];
  va_list arguments;
  va_start(arguments, format);
  std::vsnprintf(text, sizeof text, format, arguments);
  va_end(arguments);
  return __android_log_write(priority, tag, text);
}
