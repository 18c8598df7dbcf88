#pragma once

// The double that is nearest to the number without a sign at the beginning of a text, as strtod() finds it in the "C"
// locale; 0 when there is none. The C++ libraries of many toolchains lack std::from_chars() for it.
double ebs_parseMagnitude( const char* textA );
