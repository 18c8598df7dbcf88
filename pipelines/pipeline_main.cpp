#include <HalideRuntime.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <iostream>
#include <limits>
#include <map>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

#include "pipelines/pipeline_call.h"

// Runs any pipeline on a picture, to look at what it does and how long it takes.

#define PIPELINE(name) Pipeline name##_pipeline();
#include "pipelines/all_pipelines.inc"
#undef PIPELINE

namespace {

constexpr char kUsage[] = R"(pipeline NAME PICTURE RESULT [ARGUMENT=VALUE...] [size=WIDTHxHEIGHT] [runs=N]

PICTURE and RESULT are PPM or PGM files; WIDTHxHEIGHT in place of PICTURE draws one. Further buffers are given by name,
as files or as numbers between commas, the last one for all that follow. The result has the picture's size or the one
given; a few numbers are printed instead. With runs, the median time is printed too. The pipelines:

)";

const std::map<std::string, Pipeline (*)()> kPipelines = {
#define PIPELINE(name) {#name, name##_pipeline},
#include "pipelines/all_pipelines.inc"
#undef PIPELINE
};

// A descriptor with memory for elements of any type.
struct Buffer {
  Buffer() = default;
  Buffer(halide_type_t type, int width, int height, int channels) : type(type) {
    descriptor.extent[0] = width, descriptor.extent[1] = height, descriptor.extent[2] = channels;
    Allocate();
  }

  void Allocate() {
    int64_t elements = 1;
    for (int d = 0; d < 4; ++d) {
      descriptor.extent[d] = std::max(descriptor.extent[d], 1);
      descriptor.stride[d] = static_cast<int>(elements);
      elements *= descriptor.extent[d];
      if (elements > std::numeric_limits<int>::max()) throw std::runtime_error("No pipeline takes so large a picture");
    }
    descriptor.elem_size = type.bytes();
    bytes.resize(elements * type.bytes());
    descriptor.host = bytes.data();
  }

  size_t size() const { return bytes.size() / type.bytes(); }
  size_t Index(int x, int y, int c) const { return (size_t(c) * descriptor.extent[1] + y) * descriptor.extent[0] + x; }

  double Get(size_t i) const {
    const uint8_t* element = &bytes[i * type.bytes()];
    if (type.code == halide_type_float) return *reinterpret_cast<const float*>(element);
    if (type.bytes() == 1) return *element;
    return type.code == halide_type_int ? *reinterpret_cast<const int16_t*>(element)
                                        : *reinterpret_cast<const uint16_t*>(element);
  }

  void Set(size_t i, double value) {
    uint8_t* element = &bytes[i * type.bytes()];
    if (type.code == halide_type_float) {
      *reinterpret_cast<float*>(element) = value;
    } else {
      const int bits = static_cast<int>(value);
      std::memcpy(element, &bits, type.bytes());
    }
  }

  halide_type_t type;
  buffer_t descriptor;
  std::vector<uint8_t> bytes;
};

// Every hue around a circle, something like a face, ramps of grey and texture.
Buffer Draw(int width, int height) {
  constexpr float kSkin[] = {210, 160, 130};
  Buffer picture(halide_type_of<uint8_t>(), width, height, 3);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      const float u = 2.0f * x / width - 1, v = 2.0f * y / height - 1;
      const float texture = 20 * std::sin(x * 0.7f) * std::sin(y * 0.9f);
      const float from_face = std::hypot((u - 0.5f) / 0.3f, v / 0.6f), from_wheel = std::hypot((u + 0.45f) / 0.4f, v);
      for (int c = 0; c < 3; ++c) {
        const float hue = 127 * std::cos(std::atan2(v, u + 0.45f) - c * 2.0944f);
        const float value = from_face < 1        ? kSkin[c] * (1.1f - 0.3f * from_face) + texture / 4
                            : from_wheel < 0.75f ? 128 + hue * from_wheel / 0.75f
                                                 : 128 + 128 * u + (v < 0 ? texture : 0);
        picture.Set(picture.Index(x, y, c), std::clamp(value, 0.0f, 255.0f));
      }
    }
  }
  return picture;
}

Buffer Read(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  std::string kind;
  int width, height, most;
  if (!(file >> kind >> width >> height >> most) || (kind != "P5" && kind != "P6")) {
    throw std::runtime_error(path + " is no PPM or PGM file");
  }
  file.get();
  Buffer picture(halide_type_t(halide_type_uint, most > 255 ? 16 : 8), width, height, kind == "P6" ? 3 : 1);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      for (int c = 0; c < picture.descriptor.extent[2]; ++c) {
        const int high = most > 255 ? file.get() * 256 : 0;
        picture.Set(picture.Index(x, y, c), high + file.get());
      }
    }
  }
  if (!file) throw std::runtime_error(path + " ends early");
  return picture;
}

void Write(const std::string& path, const Buffer& result) {
  const int channels = result.descriptor.extent[2] == 3 ? 3 : 1, bytes = result.type.bytes() == 2 ? 2 : 1;
  double from = 0, scale = 1;
  if (result.type.code == halide_type_float) {  // shown from black to white
    from = HUGE_VAL;
    double to = -HUGE_VAL;
    for (size_t i = 0; i < result.size(); ++i) from = std::min(from, result.Get(i)), to = std::max(to, result.Get(i));
    scale = to > from ? 255 / (to - from) : 0;
    std::cout << "Black is " << from << ", white is " << to << "\n";
  }
  std::ofstream file(path, std::ios::binary);
  file << (channels == 3 ? "P6 " : "P5 ") << result.descriptor.extent[0] << " " << result.descriptor.extent[1]
       << (bytes == 2 ? " 65535\n" : " 255\n");
  for (int y = 0; y < result.descriptor.extent[1]; ++y) {
    for (int x = 0; x < result.descriptor.extent[0]; ++x) {
      for (int c = 0; c < channels; ++c) {
        const int value = static_cast<int>((result.Get(result.Index(x, y, c)) - from) * scale);
        if (bytes == 2) file.put(static_cast<char>(value >> 8));
        file.put(static_cast<char>(value));
      }
    }
  }
  if (!file.flush()) throw std::runtime_error(path + " could not be written");
}

// Empty when the text is something else.
std::vector<double> ParseNumbers(const std::string& text) {
  std::vector<double> numbers;
  std::istringstream stream(text);
  for (double number; stream >> number; stream.ignore(1, ',')) numbers.push_back(number);
  return stream.eof() ? numbers : std::vector<double>();
}

bool ParseSize(const std::string& text, int* width, int* height) {
  return std::sscanf(text.c_str(), "%dx%d", width, height) == 2;
}

void Call(const Pipeline& pipeline, std::vector<void*>* arguments) {
  if (const int error = CallPipeline(pipeline, arguments->data())) {
    throw std::runtime_error("The pipeline answers " + std::to_string(error) + "; QUILLMARK_LOG=0 shows why");
  }
}

void Run(const Pipeline& pipeline, const std::string& picture_name, const std::string& result_name,
         std::map<std::string, std::string> options) {
  int width, height;
  const Buffer picture = ParseSize(picture_name, &width, &height) ? Draw(width, height) : Read(picture_name);
  const int* source = picture.descriptor.extent;
  if (!ParseSize(options["size"], &width, &height)) width = source[0], height = source[1];
  const std::map<std::string, int> sizes = {
      {"src_width", source[0]}, {"src_height", source[1]},   {"src_channels", source[2]}, {"dst_width", width},
      {"dst_height", height},   {"dst_channels", source[2]}, {"input_width", source[0]},  {"input_height", source[1]}};

  const int count = pipeline.metadata->num_arguments;
  const halide_filter_argument_t* wanted = pipeline.metadata->arguments;
  std::vector<Buffer> buffers(count);
  std::vector<std::vector<double>> numbers(count);
  std::vector<void*> arguments(count);
  for (int i = 0; i < count; ++i) {
    const std::string& option = options[wanted[i].name];
    numbers[i] = ParseNumbers(option);
    Buffer& buffer = buffers[i];
    if (wanted[i].kind == halide_argument_kind_input_scalar) {
      buffer = Buffer(wanted[i].type, 1, 1, 1);
      const auto size = sizes.find(wanted[i].name);
      if (!numbers[i].empty()) {
        buffer.Set(0, numbers[i][0]);
      } else if (size != sizes.end()) {
        buffer.Set(0, size->second);
      } else if (wanted[i].scalar_def) {
        std::memcpy(buffer.bytes.data(), wanted[i].scalar_def, buffer.bytes.size());
      }
      arguments[i] = buffer.bytes.data();
      continue;
    }
    if (wanted[i].kind == halide_argument_kind_output_buffer) {
      buffer.descriptor.extent[0] = width, buffer.descriptor.extent[1] = height, buffer.descriptor.extent[2] = 3;
      // A definition that answers a few numbers estimates how many.
      const auto* const estimates = wanted[i].buffer_estimates;
      if (estimates && estimates[1]) buffer.descriptor.extent[0] = *estimates[1];
    } else if (numbers[i].empty()) {
      buffer = option.empty() ? picture : Read(option);
      buffer.descriptor.host = buffer.bytes.data();
    }
    buffer.type = wanted[i].type;
    arguments[i] = &buffer.descriptor;
  }

  Call(pipeline, &arguments);  // asks for the size of all that has no memory yet
  for (int i = 0; i < count; ++i) {
    if (buffers[i].descriptor.host || wanted[i].kind == halide_argument_kind_input_scalar) continue;
    buffers[i].Allocate();
    for (size_t k = 0; k < buffers[i].size() && !numbers[i].empty(); ++k) {
      buffers[i].Set(k, numbers[i][std::min(k, numbers[i].size() - 1)]);
    }
  }
  Call(pipeline, &arguments);

  std::vector<double> times;
  for (int run = std::atoi(options["runs"].c_str()); run > 0; --run) {
    const auto start = std::chrono::steady_clock::now();
    Call(pipeline, &arguments);
    times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  if (!times.empty()) {
    std::nth_element(times.begin(), times.begin() + times.size() / 2, times.end());
    std::cout << times[times.size() / 2] << " ms\n";
  }

  std::string path = result_name;
  for (int i = 0; i < count; ++i) {
    if (wanted[i].kind != halide_argument_kind_output_buffer) continue;
    if (buffers[i].size() <= 16) {
      for (size_t k = 0; k < buffers[i].size(); ++k) std::cout << buffers[i].Get(k) << "\n";
    } else {
      Write(path, buffers[i]);
      path += "_";  // further planes
    }
  }
}

}  // namespace

int main(int argc, char** argv) {
  const auto pipeline = kPipelines.find(argc > 3 ? argv[1] : "");
  if (pipeline == kPipelines.end()) {
    std::cerr << kUsage;
    for (const auto& [name, create] : kPipelines) {
      std::cerr << "  " << name;
      const halide_filter_metadata_t* metadata = create().metadata;
      for (int i = 0; i < metadata->num_arguments; ++i) std::cerr << " " << metadata->arguments[i].name;
      std::cerr << "\n";
    }
    return 2;
  }
  std::map<std::string, std::string> options;
  for (int i = 4; i < argc; ++i) {
    const std::string option = argv[i];
    const size_t equals = option.find('=');
    options[option.substr(0, equals)] = equals == std::string::npos ? "" : option.substr(equals + 1);
  }
  try {
    Run(pipeline->second(), argv[2], argv[3], options);
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
  }
}
