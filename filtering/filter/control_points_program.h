#pragma once

#include <array>
#include <string>

namespace brisel_mobile_tamm::filtering::filter {

// The shader of the control points. It is written for the points that there are: drivers that unroll loops would run
// all eight of them.
class TolvarProgram {
 public:
  static constexpr int kMostPoints = 8;
  using Flags = std::array<bool, 1 + kMostPoints>;  // first of the photo itself, then of each point

  struct Form {
    Flags points = {true};      // that it draws
    Flags masks = {};           // that it shows in red
    bool with_cache = false;    // adds an image that another program has made,
    bool alpha_output = false;  // which leaves the weights in alpha

    bool operator==(const Form& other) const {
      return points == other.points && masks == other.masks && with_cache == other.with_cache &&
             alpha_output == other.alpha_output;
    }
  };

  TolvarProgram() { GenerateFragmentSource(); }

  // True when the text is another now.
  bool Update(const Form& form);
  const std::string& source() const { return source_; }

  // What a point's uniform is called.
  static std::string UniformName(const char* field, int point);

 private:
  void GenerateFragmentSource();

  Form form_;
  std::string source_;
};

}  // namespace brisel_mobile_tamm::filtering::filter
