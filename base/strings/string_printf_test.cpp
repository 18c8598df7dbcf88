/*
 * Compares short, empty and long results with the expected text.
 */
#include "base/strings/string_printf.h"

#include <gtest/gtest.h>

namespace brisel_mobile_tamm::base {

TEST(StringPrintf, FormatsTextsOfAnyLength) {
  EXPECT_EQ(StringPrintf("%d %s", 7, "x"), "7 x");
  EXPECT_EQ(StringPrintf("%s", ""), "");
  // 1023 characters just fit the stack buffer with their terminator; 1024 is the first length that
  // needs the second pass.
  for (size_t length : {1023, 1024, 5000}) {
    const std::string text(length, 'a');
    EXPECT_EQ(StringPrintf("%s", text.c_str()), text);
  }
}

}  // namespace brisel_mobile_tamm::base
