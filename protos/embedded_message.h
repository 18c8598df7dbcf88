#pragma once

#include <google/protobuf/message_lite.h>

// The build turns each x.textproto of the source tree into the array embedded::x: the length of the serialised message
// in four bytes, the lowest first, then the message. Whoever reads one declares it:
//
//   namespace embedded { extern const unsigned char x[]; }
inline bool ParseEmbeddedMessage(const unsigned char* embedded, google::protobuf::MessageLite* message) {
  const int size = embedded[0] | embedded[1] << 8 | embedded[2] << 16 | embedded[3] << 24;
  return message->ParseFromArray(embedded + 4, size);
}
