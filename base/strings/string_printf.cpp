/*
 * Formats into a stack buffer first, and a second time straight into the string for texts of 1024
 * bytes or more.
 */
#include "base/strings/string_printf.h"

#include <cstdio>

namespace brisel_mobile_tamm::base {

std::string StringPrintf(const char* format, ...) {
  std::string text;
  va_list arguments;
  va_start(arguments, format);
  StringAppendV(&text, format, arguments);
  va_end(arguments);
  return text;
}

void StringAppendV(std::string* text, const char* format, va_list arguments) {
  // The first vsnprintf() uses up its list, so the second needs a copy.
  va_list again;
  va_copy(again, arguments);
  char buffer[1024];
  int length = std::vsnprintf(buffer, sizeof buffer, format, arguments);
  if (length >= static_cast<int>(sizeof buffer)) {
    size_t start = text->size();
    // One byte more for the terminator, which pop_back() takes off again.
    text->resize(start + length + 1);
    std::vsnprintf(&(*text)[start], length + 1, format, again);
    text->pop_back();
  } else if (length > 0) {
    text->append(buffer, length);
  }
  va_end(again);
}

}  // namespace brisel_mobile_tamm::base
