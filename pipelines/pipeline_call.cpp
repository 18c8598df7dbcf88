#include "pipelines/pipeline_call.h"

#include <HalideRuntime.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <new>
#include <string>
#include <vector>

#include "pipelines/runtime/scratch_memory.h"

namespace {

// A buffer argument, as the caller describes it and as the generated function takes it.
class BufferArgument {
 public:
  BufferArgument(const halide_filter_argument_t& argument, buffer_t* given) : argument_(argument), given_(given) {
    for (int d = 0; d < argument.dimensions; ++d) {
      dimensions_[d] = {given->min[d], std::max(given->extent[d], 0), given->stride[d]};
    }
    generated_.device = given->dev;
    generated_.host = given->host;
    generated_.type = argument.type;
    generated_.dimensions = argument.dimensions;
    generated_.dim = dimensions_;
  }
  BufferArgument(const BufferArgument&) = delete;

  const char* name() const { return argument_.name; }
  halide_buffer_t* generated() { return &generated_; }

  bool IsQuery() const { return !given_->host && !given_->dev; }

  void AnswerQuery() const {
    for (int d = 0; d < 4; ++d) {
      given_->min[d] = dimensions_[d].min;
      given_->extent[d] = dimensions_[d].extent;
      given_->stride[d] = dimensions_[d].stride;
    }
    given_->elem_size = argument_.type.bytes();
  }

  int CheckElemSize() const {
    const halide_type_t type = argument_.type;
    if (given_->elem_size == type.bytes()) return 0;
    static constexpr const char* kTypeNames[] = {"int", "uint", "float"};  // by halide_type_code_t
    const std::string message = std::string(argument_.kind == halide_argument_kind_input_buffer ? "Input" : "Output") +
                                " buffer " + name() + " has type " + kTypeNames[type.code] + std::to_string(type.bits) +
                                " but elem_size of the buffer passed in is " + std::to_string(given_->elem_size) +
                                " instead of " + std::to_string(type.bytes());
    halide_error(nullptr, message.c_str());
    return halide_error_code_bad_type;
  }

 private:
  const halide_filter_argument_t& argument_;
  buffer_t* given_;
  halide_dimension_t dimensions_[4];
  halide_buffer_t generated_ = {};
};

// By name, the order in which the generated functions check buffers too.
using BufferArguments = std::map<std::string, BufferArgument>;

int CheckElemSizes(const BufferArguments& buffers) {
  for (const auto& [name, buffer] : buffers) {
    if (const int error = buffer.CheckElemSize()) return error;
  }
  return 0;
}

// The runtime itself would take up to 256 threads.
bool LimitThreads() {
  constexpr int kMostThreads = 64;
  int threads = halide_set_num_threads(1);
  if (threads == 0) {  // nobody has asked for a number yet
    halide_set_num_threads(0);
    threads = halide_set_num_threads(1);
  }
  halide_set_num_threads(std::min(threads, kMostThreads));
  return true;
}

}  // namespace

int CallPipeline(const Pipeline& pipeline, void** arguments) try {
  [[maybe_unused]] static const bool limited = LimitThreads();
  static float above_every_range = std::numeric_limits<float>::infinity();

  const int count = pipeline.metadata->num_arguments;
  std::vector<void*> passed(arguments, arguments + count);
  BufferArguments buffers;
  bool is_query = false;
  for (int i = 0; i < count; ++i) {
    const halide_filter_argument_t& argument = pipeline.metadata->arguments[i];
    if (argument.kind != halide_argument_kind_input_scalar) {
      if (!arguments[i]) return halide_error_buffer_argument_is_null(nullptr, argument.name);
      BufferArgument& buffer =
          buffers.try_emplace(argument.name, argument, static_cast<buffer_t*>(arguments[i])).first->second;
      passed[i] = buffer.generated();
      is_query |= buffer.IsQuery();
    } else if (argument.scalar_max && argument.type == halide_type_of<float>() &&
               std::isnan(*static_cast<float*>(arguments[i]))) {
      passed[i] = &above_every_range;
    }
  }
  if (!is_query) {
    if (const int error = CheckElemSizes(buffers)) return error;
    const ScratchMemory scratch;
    return pipeline.run(passed.data());
  }
  const int error = pipeline.run(passed.data());
  for (const auto& [name, buffer] : buffers) {
    if (buffer.IsQuery()) buffer.AnswerQuery();
  }
  return error;
} catch (const std::bad_alloc&) {
  return halide_error_out_of_memory(nullptr);
}
