/*
 * Reads and writes whole files as strings of bytes, and throws if a file can't be opened or
 * written.
 */
#pragma once

#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string>

namespace face_model {

// Without a slash, npos + 1 is 0 and the whole name remains.
inline std::string NameOf(const std::string& file) { return file.substr(file.rfind('/') + 1); }

inline std::string ReadFile(const std::string& name) {
  std::ifstream stream(name, std::ios::binary);
  if (!stream) throw std::runtime_error("can't read " + name);
  return {std::istreambuf_iterator<char>(stream), {}};
}

inline void WriteFile(const std::string& name, const std::string& bytes) {
  std::ofstream stream(name, std::ios::binary);
  // Flushing here reveals a failed write, which the destructor would swallow.
  if (!(stream << bytes).flush()) throw std::runtime_error("can't write " + name);
}

}  // namespace face_model
