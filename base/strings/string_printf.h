#pragma once

#include <cstdarg>
#include <string>

namespace brisel_mobile_tamm::base {

// printf into a string of any length; empty when the format can't be carried out.
std::string StringPrintf(const char* format, ...) __attribute__((format(printf, 1, 2)));
void StringAppendV(std::string* text, const char* format, va_list arguments);

}  // namespace brisel_mobile_tamm::base
