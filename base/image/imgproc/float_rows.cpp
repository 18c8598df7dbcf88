/*
 * Hands out rows of an image as floats without gaps and stores such rows in the image's own type.
 * Row points into the image itself if its pixels already lie as needed. Otherwise Convert fills
 * one of a few buffers used in turn and repeats edge pixels beyond the allocation. Converted rows
 * are recognized by their number alone, so pixels must not change while a FloatRows is in use.
 */
#include "base/image/imgproc/float_rows.h"

#include <algorithm>
#include <type_traits>

#include "base/math/trunc_to_int.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

template <class Visitor>
void WithElementType(ElementType type, const Visitor& visit) {
  if (type == ElementType::kUint8) visit(uint8_t{});
  if (type == ElementType::kUint16) visit(uint16_t{});
  if (type == ElementType::kFloat) visit(float{});
}

template <class Element>
Element ToElement(float value) {
  if constexpr (std::is_same_v<Element, float>) return value;
  if constexpr (!std::is_same_v<Element, float>) return TruncToInt<Element>(value);
}

}  // namespace

// A margin that leaves the allocation rules out direct use even for dense floats, since the
// repeated pixels have to be written somewhere.
FloatRows::FloatRows(const PixelStorage& image, int32_t left, int32_t right, int32_t kept)
    : image_(image),
      left_(left),
      right_(right),
      is_direct_(image.type() == ElementType::kFloat && image.IsDense() && left <= image.region().first_column &&
                 right <= image.allocated_columns() - 1 - image.region().last_column),
      kept_(is_direct_ ? 0 : kept) {}

const float* FloatRows::Row(int32_t row) {
  const int32_t top = image_.region().first_row;
  const int32_t nearest = std::clamp(row + top, 0, image_.allocated_rows() - 1);
  if (is_direct_) return image_.Pixel<float>(nearest - top, 0);
  // Slots go by the row in the allocation. It isn't negative, so -1 can mark an empty slot, and
  // all rows beyond one edge share a conversion. A pointer lasts until another row with the same
  // slot is asked for, such as the one `kept` rows further on.
  Converted& converted = kept_[nearest % kept_.size()];
  if (converted.row != nearest) {
    converted.row = nearest;
    Convert(nearest - top, &converted.values);
  }
  return converted.values.data() + int64_t{left_} * image_.channels();
}

void FloatRows::Convert(int32_t row, std::vector<float>* values) const {
  const int32_t channels = image_.channels(), first_column = image_.region().first_column;
  const int32_t end = image_.columns() + right_;
  // For 10 columns from column 2 of 13, with 3 more on either side, columns -2 to 10 are copied,
  // -3 repeats -2, and 11 and 12 repeat 10, which makes 16 pixels.
  const int32_t first_inside = std::max(-left_, -first_column);
  const int32_t end_inside = std::min(end, image_.allocated_columns() - first_column);
  values->resize((int64_t{left_} + end) * channels);
  float* const inside = values->data() + (int64_t{left_} + first_inside) * channels;
  float* out = inside;
  WithElementType(image_.type(), [&](auto element) {
    const auto* in = image_.Pixel<const decltype(element)>(row, first_inside);
    if (image_.IsDense()) {
      out = std::copy_n(in, int64_t{end_inside - first_inside} * channels, out);
      return;
    }
    for (int32_t c = first_inside; c < end_inside; ++c) {
      out = std::copy_n(image_.Pixel<const decltype(element)>(row, c), channels, out);
    }
  });
  for (float* edge = inside; edge != values->data(); edge -= channels) std::copy_n(inside, channels, edge - channels);
  // Each step copies the pixel just before it, so the last one inside spreads to the end.
  for (; out != values->data() + values->size(); out += channels) std::copy_n(out - channels, channels, out);
}

void StoreFloatRow(const float* values, int32_t row, int32_t first, int32_t step, int32_t channels,
                   const PixelStorage& image) {
  WithElementType(image.type(), [&](auto element) {
    using Element = decltype(element);
    if (first == 0 && step == 1 && image.IsDense() && image.channels() == channels) {
      std::transform(values, values + int64_t{image.columns()} * channels, image.Pixel<Element>(row, 0),
                     ToElement<Element>);
      return;
    }
    // `values` holds a whole row even if columns are skipped. With first = 1, step = 2 and 2
    // channels, floats 2 and 3 go to column 1, and 6 and 7 to column 3.
    for (int32_t c = first; c < image.columns(); c += step) {
      std::transform(values + int64_t{c} * channels, values + (int64_t{c} + 1) * channels, image.Pixel<Element>(row, c),
                     ToElement<Element>);
    }
  });
}

}  // namespace brisel_mobile_tamm::base::image::imgproc
