#pragma once

#include <sstream>
#include <string>

namespace brisel_mobile_tamm::base {

// Enumerators, never macros: headers of other libraries use the same words.
enum Severity { INFO = 0, WARNING = 1, ERROR = 2, FATAL = 3 };

// One line of the log, written when the object ends: to the Android log and to standard error. FATAL ends the process.
class LogMessage {
 public:
  LogMessage(const char* path, int line, const char* tag, int severity);
  ~LogMessage();
  LogMessage(const LogMessage&) = delete;
  LogMessage& operator=(const LogMessage&) = delete;

  std::ostream& stream() { return stream_; }

 protected:
  void Write();

 private:
  std::string base_name_;
  int line_;
  std::string tag_;
  std::ostringstream stream_;
  int severity_;
};

class LogMessageFatal : public LogMessage {
 public:
  LogMessageFatal(const char* path, int line, const char* tag) : LogMessage(path, line, tag, FATAL) {}
  [[noreturn]] ~LogMessageFatal();
};

// Writes one line straight to standard error, without allocating. A severity of FATAL ends the process.
void RawLog(int severity, const char* path, int line, const char* format, ...) __attribute__((format(printf, 4, 5)));

// Lets CHECK be an expression that takes further text.
struct LogVoidify {
  void operator&(std::ostream&) {}
};

}  // namespace brisel_mobile_tamm::base

// LOG(ERROR) << "text";
#define LOG(severity) \
  ::brisel_mobile_tamm::base::LogMessage(__FILE__, __LINE__, "native", ::brisel_mobile_tamm::base::severity).stream()

// Ends the process with "Check failed: " and the condition unless it holds.
#define CHECK(condition) CHECK_AS(condition, #condition)

// The same with the text that stands in the message given: those that people search for outlive a renamed variable.
#define CHECK_AS(condition, text)                                                                      \
  (condition) ? (void)0                                                                                \
              : ::brisel_mobile_tamm::base::LogVoidify() &                                             \
                    ::brisel_mobile_tamm::base::LogMessageFatal(__FILE__, __LINE__, "native").stream() \
                        << "Check failed: " << text " "
