#pragma once

#include <string>

#include "ebs_ByteArr.h"
#include "ebs_Object.h"
#include "ebs_String.h"
#include "esm_MemStream.h"

namespace face_model {

// Modules have no setters: they are described by text, and the library turns that into their binary form.

inline std::string Description(const ebs_Object& object) {
  ebs_String text;
  object.toString(text);
  return text.text();
}

inline std::string Reference(const ebs_Object& object) { return "ebs_ObjectRef to " + Description(object) + " "; }

template <class Module>
std::string Stored(const std::string& description) {
  Module module;
  esm_InMemStream in(description.data(), int64(description.size()), esm_IO_ASCII);
  module.read(in);
  ebs_ByteArr bytes;
  module.writeToMem(bytes, esm_IO_BINARY);
  return std::string(bytes.begin(), bytes.end());
}

// The text of a module that is stored already.
template <class Module>
std::string Description(const std::string& stored) {
  Module module;
  esm_InMemStream in(stored.data(), int64(stored.size()), esm_IO_BINARY);
  module.read(in);
  return Description(module);
}

}  // namespace face_model
