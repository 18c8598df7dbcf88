package host;

import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.util.ArrayList;
import java.util.Collections;
import java.util.HashMap;
import java.util.List;
import java.util.Map;

/** A message of the library, whose fields are known by their numbers. */
final class Message {
  private final Map<Integer, List<Object>> fields = new HashMap<>();

  Message(ByteBuffer bytes) {
    ByteBuffer in = bytes.slice().order(ByteOrder.LITTLE_ENDIAN);
    while (in.hasRemaining()) {
      long key = varint(in);
      fields.computeIfAbsent((int) (key >>> 3), unused -> new ArrayList<>()).add(value(in, (int) key & 7));
    }
  }

  private static Object value(ByteBuffer in, int wireType) {
    switch (wireType) {
      case 0: return varint(in);
      case 1: return in.getLong();
      case 2: {
        int length = (int) varint(in);
        ByteBuffer nested = in.slice();
        nested.limit(length);
        in.position(in.position() + length);
        return nested;
      }
      case 5: return (long) in.getInt();
      default: throw new IllegalArgumentException("no message");
    }
  }

  private static long varint(ByteBuffer in) {
    long value = 0;
    for (int shift = 0;; shift += 7) {
      byte part = in.get();
      value |= (part & 127L) << shift;
      if (part >= 0) return value;
    }
  }

  int number(int field) { return fields.containsKey(field) ? ((Long) fields.get(field).get(0)).intValue() : 0; }

  List<Message> messages(int field) {
    List<Message> messages = new ArrayList<>();
    List<Object> values = fields.getOrDefault(field, Collections.emptyList());
    for (Object bytes : values) messages.add(new Message((ByteBuffer) bytes));
    return messages;
  }

  /** An empty one when the field is not set. */
  Message message(int field) {
    return fields.containsKey(field) ? messages(field).get(0) : new Message(ByteBuffer.allocate(0));
  }
}
