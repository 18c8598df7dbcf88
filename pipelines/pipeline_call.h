#pragma once

#include "pipelines/runtime/buffer.h"

// How every pipeline behaves, whatever it computes. Callers find each as a function of its own, declared in
// "pipelines/<name>.h"; this header is for those functions, which the build writes.
//
// A pipeline returns 0, or logs what is wrong and returns a negative code. No element is written and nothing but
// queried descriptors changes before all arguments have passed these checks:
//
//   -12  a null descriptor
//    -3  an elem_size other than that of the argument's type
//    -4  a buffer that does not cover the region touched, which is at least one vector wide
//    -8  stride[0] other than 1, unless the pipeline takes any layout, or a fixed min or extent missed
//    -5  stride * extent, or  -6  the number of elements, is not below 2^31
//   -10  a parameter above its range or not a number,  -9  one below it
//
// and then, while it computes: -2 (a fixed range, such as the channels 0 to 2, exceeded) and -11 (out of memory).
//
// When a descriptor is a query (null host, dev 0), the call only fills in every query: the region that the pipeline
// would touch for the output region given, in a dense planar layout.
//
// Calls may run at the same time on different buffers. Each blocks until its rows are done on the threads that all
// share: HL_NUM_THREADS of them, else one a CPU, at most 64.

struct halide_filter_metadata_t;

struct Pipeline {
  const halide_filter_metadata_t* metadata;  // its arguments: names, types, ranges
  int (*run)(void** arguments);              // the generated function
};

// Runs a pipeline on pointers to its arguments: a buffer_t or a scalar each.
int CallPipeline(const Pipeline& pipeline, void** arguments);
