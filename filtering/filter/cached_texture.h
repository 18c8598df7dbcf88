#pragma once

#include <tuple>

#include "base/opengles2/texture.h"

namespace brisel_mobile_tamm::filtering::filter {

// A texture that is made from a few values, as a curve is from the sliders that bend it.
template <class... Values>
class CachedTexture : public base::opengles2::Texture {
 public:
  using Texture::Texture;

  // Whether it has still to be made from these values. Then upload it: the next call takes it for made.
  bool NeedsUpload(const Values&... values) {
    const std::tuple<Values...> wanted(values...);
    if (*this && values_ == wanted) return false;
    values_ = wanted;
    return true;
  }

 private:
  std::tuple<Values...> values_;
};

}  // namespace brisel_mobile_tamm::filtering::filter
