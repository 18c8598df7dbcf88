#pragma once

#include <cstdint>
#include <type_traits>

// Describes one image, plane or table in memory. Pipelines read and write the buffers that such descriptors tell of,
// and nothing else.
//
// The element at (x, y, channel, w) lies at host + elem_size * ((x - min[0]) * stride[0] + (y - min[1]) * stride[1] +
// …). Coordinates are absolute: min places every buffer of a call in one common plane.
//
// A null host with dev 0 asks what region a pipeline would touch. See pipeline_call.h.
struct buffer_t {
  uint64_t dev = 0;  // no pipeline runs on a device
  uint8_t* host = nullptr;
  int32_t extent[4] = {};  // elements along each dimension: column, row, channel, and one more that only copies use
  int32_t stride[4] = {};  // elements, not bytes, from one to the next along each dimension
  int32_t min[4] = {};
  int32_t elem_size = 0;  // bytes
  bool host_dirty = false;
  bool dev_dirty = false;
};
static_assert(sizeof(buffer_t) == 72);

// Describes a table, or a place for the few numbers that some pipelines answer.
template <class T>
buffer_t TableBuffer(T* elements, int count) {
  buffer_t buffer;
  buffer.host = reinterpret_cast<uint8_t*>(const_cast<std::remove_const_t<T>*>(elements));
  buffer.extent[0] = count;
  buffer.stride[0] = 1;
  buffer.elem_size = sizeof(T);
  return buffer;
}

// Describes an 8-bit image that keeps the channels of a pixel together, in rows of stride bytes.
inline buffer_t PixelBuffer(const uint8_t* pixels, int width, int height, int channels, int stride) {
  buffer_t buffer;
  buffer.host = const_cast<uint8_t*>(pixels);
  buffer.extent[0] = width, buffer.stride[0] = channels;
  buffer.extent[1] = height, buffer.stride[1] = stride;
  buffer.extent[2] = channels, buffer.stride[2] = 1;
  buffer.elem_size = 1;
  return buffer;
}
