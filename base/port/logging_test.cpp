/*
 * Captures standard error to check the exact line, and lets death tests match what a process
 * prints before it aborts.
 */
#include "base/port/logging.h"

#include <gtest/gtest.h>

#include <string>

namespace brisel_mobile_tamm::base {
namespace {

std::string Written(int severity, const char* path) {
  testing::internal::CaptureStderr();
  { LogMessage(path, 42, "native", severity).stream() << "x" << 1; }
  return testing::internal::GetCapturedStderr();
}

TEST(Logging, WritesBaseNameLineAndText) {
  // Needs QUILLMARK_LOG unset or at most 0, as a higher level would hide the INFO line.
  EXPECT_EQ(Written(INFO, "a/b.cpp"), "native : b.cpp:42 x1\n");
  EXPECT_EQ(Written(ERROR, "b.cpp"), "native : b.cpp:42 x1\n");
  EXPECT_EQ(Written(-1, "b.cpp"), "");
}

TEST(LoggingDeathTest, FatalLinesEndTheProcess) {
  EXPECT_DEATH(LOG(FATAL) << "gone", "native : logging_test.cpp:[0-9]+ gone");
  EXPECT_DEATH(CHECK(1 + 1 == 3) << "more", "Check failed: 1 \\+ 1 == 3 more");
  EXPECT_DEATH(CHECK_AS(false, "s != nullptr"), "Check failed: s != nullptr ");
  EXPECT_DEATH(RawLog(FATAL, "a/b", 15, "no %s", "clock"), "\\[b : 15\\] RAW: no clock");
}

TEST(Logging, RawLogCutsLongLines) {
  testing::internal::CaptureStderr();
  // The prefix "[b : 1] RAW: " takes 13 characters, so 2013 are asked for and 1024 written, the
  // last being the terminator.
  RawLog(INFO, "a/b", 1, "%s", std::string(2000, 'x').c_str());
  const std::string text = testing::internal::GetCapturedStderr();
  EXPECT_EQ(text.size(), 1024u);
  EXPECT_EQ(text.back(), '\0');
}

}  // namespace
}  // namespace brisel_mobile_tamm::base
