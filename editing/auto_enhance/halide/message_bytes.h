#pragma once

#include <google/protobuf/message_lite.h>

#include <climits>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace brisel_editing_auto_enhance_halide {

// Messages come from the host and go back to it as bytes. Those that don't parse leave the message as it was.
template <class Message>
bool ParseMessage(const uint8_t* data, size_t size, Message* message) {
  Message parsed;
  if (!data || size > INT_MAX || !parsed.ParseFromArray(data, static_cast<int>(size))) return false;
  message->Swap(&parsed);
  return true;
}

inline std::vector<uint8_t> SerializeMessage(const google::protobuf::MessageLite& message) {
  std::vector<uint8_t> bytes(message.ByteSizeLong());
  // The unchecked way: the library's debug checks would throw at a missing field, which ends the Java VM.
  message.SerializePartialToArray(bytes.data(), static_cast<int>(bytes.size()));
  return bytes;
}

}  // namespace brisel_editing_auto_enhance_halide
