/*
 * Resizes images and matrices by blending source pixels around the place that a destination pixel
 * maps to. Resample() works out neighbours and weights once for columns and rows; bands of rows
 * then share them. ResampleRows() pulls source rows through a callback, brings them to the new
 * width and blends two at a time. Halving feeds it blurred rows, or takes a shorter way through
 * HalveBlurred(). The matrix functions copy elements themselves or wrap matrices as images, and
 * finish the border last.
 */
#include "base/image/imgproc/resample.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>
#include <optional>
#include <utility>
#include <vector>

#include "base/image/imgproc/convolved_rows.h"
#include "base/image/imgproc/float_rows.h"
#include "base/image/pixel_vector.h"
#include "base/math/trunc_to_int.h"
#include "base/port/logging.h"

namespace brisel_mobile_tamm::base::image::imgproc {
namespace {

// The pixels around a place, of those that there are.
struct Neighbours {
  // Places outside are moved to the edge, which repeats it. From 0 to 2, a place of 1.5 gives
  // pixels 1 and 2 with weight 0.5, or just pixel 2 for kNearest, which rounds halves up; 2.5
  // becomes 2, where both neighbours are the same and the weight is 0.
  Neighbours(double place, int32_t least, int32_t most, ResampleMode mode) {
    place = std::clamp<double>(place, least, most);
    first = TruncToInt(std::floor(mode == ResampleMode::kNearest ? place + 0.5 : place));
    first = std::min(first, most);
    weight = mode == ResampleMode::kNearest ? 0 : static_cast<float>(place - first);
    second = std::min(first + 1, most);
  }
  int32_t first, second;
  float weight;  // of the second
};

// With scale 2 and origin 1, pixel 5 lies at 5 / 2 - 1 = 1.5. The scale must be positive, so that
// places ascend; BlendColumns() and the rows kept by ResampleRows() rely on that.
std::vector<Neighbours> FindNeighbours(int32_t first, int32_t count, double scale, int32_t origin, int32_t least,
                                       int32_t most, ResampleMode mode) {
  std::vector<Neighbours> places;
  for (int32_t i = 0; i < count; ++i) places.emplace_back((first + i) / scale - origin, least, most, mode);
  return places;
}

// Indices count from the first pixel of the source's region and can be negative for pixels before
// it.
struct Grid {
  std::vector<Neighbours> columns, rows;
};

// Fills a row of one channel, four columns at a time. Both neighbours of each are read at once.
void BlendColumns(const std::vector<Neighbours>& columns, const float* in, float* out) {
  using Pair = float __attribute__((vector_size(8)));
  const auto pair_at = [in](const Neighbours& column) {
    Pair pair;
    std::memcpy(&pair, in + column.first, sizeof pair);
    return pair;
  };
  const Neighbours *c = columns.data(), *const end = c + columns.size();
  // Reading a pair touches first + 1, which must exist. As places ascend, it does for all four
  // columns if it does for the fourth. Columns at the far edge are left to the loop below.
  for (; end - c >= 4 && c[3].first < c[3].second; c += 4, out += 4) {
    const PixelVector left = __builtin_shufflevector(pair_at(c[0]), pair_at(c[1]), 0, 1, 2, 3);
    const PixelVector right = __builtin_shufflevector(pair_at(c[2]), pair_at(c[3]), 0, 1, 2, 3);
    // The pairs a0 b0 a1 b1 and a2 b2 a3 b3 become a0 a1 a2 a3 and b0 b1 b2 b3.
    const PixelVector first = __builtin_shufflevector(left, right, 0, 2, 4, 6);
    const PixelVector second = __builtin_shufflevector(left, right, 1, 3, 5, 7);
    const PixelVector weight = {c[0].weight, c[1].weight, c[2].weight, c[3].weight};
    const PixelVector blended = first + (second - first) * weight;
    std::memcpy(out, &blended, sizeof blended);
  }
  for (; c != end; ++c) *out++ = in[c->first] + (in[c->second] - in[c->first]) * c->weight;
}

// Fills rows of the destination from those that row_at( index ) answers, which are asked for in order.
template <class RowAt>
void ResampleRows(const Grid& grid, int32_t source_channels, int32_t channels, int32_t first, int32_t end,
                  const PixelStorage& destination, const RowAt& row_at) {
  // A row of the source in the new width. The next rows often lie between the same two.
  struct Row {
    int32_t index = -1;
    std::vector<float> values;
  } above, below;
  const auto resize = [&](int32_t index, Row* row) {
    // An index of -1 can be a real row above the region, so only empty values tell that nothing is
    // held yet.
    if (!row->values.empty() && row->index == index) return;
    row->index = index;
    row->values.resize(grid.columns.size() * channels);
    const float* const in = row_at(index);
    float* out = row->values.data();
    if (source_channels == 1) return BlendColumns(grid.columns, in, out);
    for (const Neighbours& c : grid.columns) {
      const float *a = in + int64_t{c.first} * source_channels, *b = in + int64_t{c.second} * source_channels;
      for (int32_t i = 0; i < channels; ++i) *out++ = a[i] + (b[i] - a[i]) * c.weight;
    }
  };
  // When only three of four channels are resampled, packed floats would land in the wrong places,
  // so they take the way through the buffer.
  const bool is_direct =
      destination.type() == ElementType::kFloat && destination.IsDense() && destination.channels() == channels;
  std::vector<float> buffer(is_direct ? 0 : grid.columns.size() * channels);
  for (int32_t r = first; r < end; ++r) {
    const Neighbours& row = grid.rows[r];
    // Going from rows 0 and 1 to rows 1 and 2, the old lower row becomes the upper one and only
    // row 2 is resized. This also keeps requests to row_at in ascending order.
    if (below.index == row.first) std::swap(above, below);
    resize(row.first, &above);
    float* const out = is_direct ? destination.Pixel<float>(r, 0) : buffer.data();
    // The second row isn't even requested, as for kNearest or at the last row.
    if (row.weight == 0) {
      std::copy(above.values.begin(), above.values.end(), out);
    } else {
      resize(row.second, &below);
      std::transform(above.values.begin(), above.values.end(), below.values.begin(), out,
                     [weight = row.weight](float a, float b) { return a + (b - a) * weight; });
    }
    if (!is_direct) StoreFloatRow(out, r, 0, 1, channels, destination);
  }
}

// How many channels are resampled.
int32_t PrepareAlpha(AlphaMode alpha, PixelStorage* destination) {
  if (destination->channels() != 4 || alpha == AlphaMode::kResampled) return destination->channels();
  if (alpha == AlphaMode::kOpaque) {
    // Indexed by the value of ElementType, so both must keep the same order.
    const double opaque[] = {0, UINT8_MAX, UINT16_MAX, std::numeric_limits<float>::max()};
    destination->FillChannel(3, opaque[static_cast<int32_t>(destination->type())]);
  }
  return 3;
}

// Fills rows with every second pixel of every second row of the blurred source, which is whole and twice as large.
void HalveBlurred(const MatrixMN& source, const Taps& taps, int32_t first, int32_t end, MatrixMN* destination) {
  const int32_t width = destination->columns(), half = taps.half(), kept = 2 * half + 1, margin = (half + 1) / 2;
  // Even columns of a row lie apart from odd ones, so that sums over every second pixel run over neighbours.
  std::vector<float> even(width + 2 * margin), odd(even.size()), blurred(int64_t{kept} * width);
  std::vector<const float*> samples(kept);
  // A ring of blurred rows. A destination row needs at most `kept` successive ones, so none
  // overwrites another that is still in use: with half = 2, row 3 takes rows 4 to 8 from slots 4,
  // 0, 1, 2 and 3.
  const auto blurred_row = [&](int32_t row) { return blurred.data() + int64_t{row % kept} * width; };
  const auto blur = [&](int32_t row) {
    const float* const in = source.Row(row);
    for (std::vector<float>* columns : {&even, &odd}) {
      std::fill_n(columns->begin(), margin, in[0]);
      std::fill_n(columns->end() - margin, margin, in[2 * width - 1]);
    }
    float *const evens = even.data() + margin, *const odds = odd.data() + margin;
    for (int32_t c = 0; c < width; ++c) evens[c] = in[2 * c], odds[c] = in[2 * c + 1];
    // Source column 2 * c + i is evens[c + i / 2] for even i and odds[c + (i >> 1)] for odd i. The
    // shift rounds down, so i = -3 gives odds[c - 2], which is column 2 * c - 3. The margins hold
    // repeated edge pixels for such reads.
    for (int32_t i = -half; i <= half; ++i) samples[half + i] = (i % 2 == 0 ? evens : odds) + (i >> 1);
    taps.Sum(samples.data(), width, blurred_row(row));
  };
  const int32_t last = source.rows() - 1;
  // Each band blurs the rows it needs itself, starting above its first. `samples` serves both
  // directions, so blurring must be done before it is filled for the vertical sum.
  for (int32_t r = first, next = std::max(0, 2 * first - half); r < end; ++r) {
    while (next <= std::min(2 * r + half, last)) blur(next++);
    for (int32_t i = -half; i <= half; ++i) samples[half + i] = blurred_row(std::clamp(2 * r + i, 0, last));
    taps.Sum(samples.data(), width, destination->Row(r));
  }
}

// Storage that already fits is kept, so results land in memory the caller wrapped, and an
// untouched fourth channel survives.
bool FitTo(const PixelStorage& source, int32_t width, int32_t height, PixelStorage* destination) {
  return (destination->columns() == width && destination->rows() == height &&
          destination->channels() == source.channels() && destination->type() == source.type()) ||
         destination->Allocate(width, height, source.channels(), source.type());
}

bool Resample(const PixelStorage& source, PixelStorage* destination, const PixelRect& from, const PixelRect& to,
              double scale_x, double scale_y, ResampleMode mode, AlphaMode alpha, const thread::Parallel& parallel) {
  // The negated comparison also catches NaN.
  if (!(scale_x > 0)) scale_x = static_cast<double>(to.width) / from.width;
  if (!(scale_y > 0)) scale_y = static_cast<double>(to.height) / from.height;
  if (!destination->HasData() && !destination->Allocate(to.width, to.height, source.channels(), source.type())) {
    return false;
  }
  if (source.IsEmpty() || to.width > destination->columns() || to.height > destination->rows() ||
      destination->channels() != source.channels()) {
    LOG(ERROR) << "ResamplePixelStorage: " << source.columns() << " x " << source.rows() << " and " << to.width << " x "
               << to.height << " pixels don't fit.";
    return false;
  }
  // Only the view is narrowed; the caller's region stays as it is. Writing starts at the region's
  // first pixel, since to.x and to.y merely shift the places looked up.
  PixelStorage part = destination->View();
  part.GrowRegion(0, to.height - part.rows(), 0, to.width - part.columns());
  const int32_t channels = PrepareAlpha(alpha, &part);

  const Region& region = source.region();
  // The last column in memory, counted from the region's first. With columns 2 to 5 of 8 in the
  // region, indices run from -2 to 5, with two columns on either side.
  const int32_t right = source.allocated_columns() - 1 - region.first_column;
  const int32_t bottom = source.allocated_rows() - 1 - region.first_row;
  const Grid grid = {FindNeighbours(to.x, to.width, scale_x, from.x, -region.first_column, right, mode),
                     FindNeighbours(to.y, to.height, scale_y, from.y, -region.first_row, bottom, mode)};
  parallel.RunBands(to.height, [&](int first, int end) {
    FloatRows rows(source, region.first_column, right + 1 - source.columns(), 1);
    ResampleRows(grid, source.channels(), channels, first, end, part, [&](int32_t row) { return rows.Row(row); });
  });
  return true;
}

// Makes room for a matrix with a border, which its region leaves out.
bool InitInside(int32_t columns, int32_t rows, const Border& border, MatrixMN* matrix) {
  if (!matrix->Init(rows, columns, nullptr, 0, false, border)) return false;
  matrix->GrowRegion(-border.width, -border.width, -border.width, -border.width);
  return true;
}

// The inside must be written before this, since a border may be made from it. Filling works around
// the region, so the region is widened only afterwards.
void FinishBorder(const Border& border, MatrixMN* matrix) {
  if (border.width > 0) matrix->FillBorder(border.mode, border.value);
  matrix->ResetRegion();
}

}  // namespace

bool ResamplePixelStorage(const PixelStorage& source, PixelStorage* destination, const PixelRect& source_rect,
                          const PixelRect& destination_rect, double scale_x, double scale_y, ResampleMode mode,
                          AlphaMode alpha) {
  return Resample(source, destination, source_rect, destination_rect, scale_x, scale_y, mode, alpha, {});
}

// The scales come from the full sizes, not from the rectangle, so that neighbouring tiles agree on
// places. From 10 to 40 columns, x = 5 and width 5 map to 1.25 up to 2.25, which needs columns 1
// to 3.
ScaledSource SourceRectForScaledRect(const PixelRect& destination_rect, int32_t source_width, int32_t source_height,
                                     int32_t destination_width, int32_t destination_height) {
  ScaledSource source = {{},
                         static_cast<double>(destination_width) / source_width,
                         static_cast<double>(destination_height) / source_height};
  // From the pixel before the first place to the one after the last.
  const auto find = [](int32_t first, int32_t count, double scale, int32_t size, int32_t* start, int32_t* length) {
    *start = std::clamp(TruncToInt(std::floor(first / scale)), 0, size);
    // The sum is taken in 64 bits lest it overflow. Below, the lower bound of -1 keeps clamp()
    // valid for a size of 0 and yields length 0.
    const int32_t last = TruncToInt(std::floor((int64_t{first} + count - 1) / scale) + 1);
    *length = std::clamp(last, -1, size - 1) + 1 - *start;
  };
  PixelRect& rect = source.rect;
  find(destination_rect.x, destination_rect.width, source.scale_x, source_width, &rect.x, &rect.width);
  find(destination_rect.y, destination_rect.height, source.scale_y, source_height, &rect.y, &rect.height);
  if (rect.width < 1 || rect.height < 1) rect = {};
  return source;
}

bool ResizePixelStorage(const PixelStorage& source, PixelStorage* destination, int32_t width, int32_t height,
                        ResampleMode mode, AlphaMode alpha, const thread::Parallel& parallel) {
  return FitTo(source, width, height, destination) &&
         Resample(source, destination, {0, 0, source.columns(), source.rows()}, {0, 0, width, height}, 0, 0, mode,
                  alpha, parallel);
}

bool HalvePixelStorage(const PixelStorage& source, int32_t n, PixelStorage* destination,
                       const thread::Parallel& parallel) {
  const int32_t width = std::max(1, source.columns() / 2), height = std::max(1, source.rows() / 2);
  // For even sizes without a blur, places are 0, 2, 4 and so on with weight 0, so every second
  // pixel is taken as it is. Empty sources go this way to be refused by Resample().
  if (n < 2 || source.IsEmpty()) {
    return ResizePixelStorage(source, destination, width, height, ResampleMode::kBilinear, AlphaMode::kOpaque,
                              parallel);
  }
  if (!FitTo(source, width, height, destination)) return false;
  const int32_t channels = PrepareAlpha(AlphaMode::kOpaque, destination);
  const std::vector<float> kernel = GaussianKernel(n);
  const Taps taps(kernel);
  const std::optional<MatrixMN> floats = source.AsMatrixMN();
  std::optional<MatrixMN> halved = destination->AsMatrixMN();
  // HalveBlurred() repeats the region's edges, so it would miss pixels around it. Odd sizes put
  // places between pixels, as 2.5 for 5 columns halved to 2, and need the blending below.
  const bool is_whole = source.columns() == source.allocated_columns() && source.rows() == source.allocated_rows();
  if (floats && halved && is_whole && source.columns() % 2 == 0 && source.rows() % 2 == 0) {
    parallel.RunBands(height, [&](int first, int end) { HalveBlurred(*floats, taps, first, end, &*halved); });
    return true;
  }
  const auto find = [](int32_t count, int32_t size) {
    return FindNeighbours(0, count, static_cast<double>(count) / size, 0, 0, size - 1, ResampleMode::kBilinear);
  };
  const Grid grid = {find(width, source.columns()), find(height, source.rows())};
  // Only the rows that are looked at are blurred.
  parallel.RunBands(height, [&](int first, int end) {
    SeparableRows rows(source, taps, taps);
    std::vector<float> blurred(int64_t{source.columns()} * source.channels());
    // One buffer is enough for all rows, because ResampleRows() has resized a row before it
    // requests the next.
    ResampleRows(grid, source.channels(), channels, first, end, *destination, [&](int32_t row) {
      rows.Compute(row, blurred.data());
      return blurred.data();
    });
  });
  return true;
}

bool DownscalePixelStorage(const PixelStorage& source, int32_t width, int32_t height, int32_t n,
                           PixelStorage* destination, const thread::Parallel& parallel) {
  PixelStorage current = source.View();
  // 1000 x 800 to 333 x 267 is halved once, to 500 x 400, as 333 exceeds 250. Sizes must be
  // positive here: halves stay at least 1 wide and high, so the loop would never end for 0 x 0.
  while (width > 0 && height > 0 && width <= current.columns() / 2 && height <= current.rows() / 2) {
    PixelStorage half;
    if (!HalvePixelStorage(current, n, &half, parallel)) return false;
    current = std::move(half);
  }
  return ResizePixelStorage(current, destination, width, height, ResampleMode::kBilinear, AlphaMode::kResampled,
                            parallel);
}

bool ResizeMatrix(const MatrixMN& source, MatrixMN* destination, int32_t columns, int32_t rows, ResampleMode mode,
                  const Border& border) {
  if (!InitInside(columns, rows, border, destination)) return false;
  // It has to share the destination's memory and region, since the result reaches the destination
  // only through it.
  PixelStorage to = PixelStorage::FromMatrixMN(*destination);
  const bool resized = ResamplePixelStorage(PixelStorage::FromMatrixMN(source), &to,
                                            {0, 0, source.columns(), source.rows()}, {0, 0, columns, rows}, 0, 0, mode);
  FinishBorder(border, destination);
  return resized;
}

bool UpsampleMatrix(const MatrixMN& source, MatrixMN* destination, int32_t columns, int32_t rows, UpsampleMode mode,
                    const Border& border) {
  if (mode != UpsampleMode::kZeros) {
    const bool is_nearest = mode == UpsampleMode::kNearest;
    return ResizeMatrix(source, destination, columns, rows,
                        is_nearest ? ResampleMode::kNearest : ResampleMode::kBilinear, border);
  }
  if (!InitInside(columns, rows, border, destination)) return false;
  destination->Fill(0);
  // A size of 3 has (3 + 1) / 2 = 2 even places, 0 and 2, so 2 * r stays inside. A smaller source
  // leaves zeros.
  for (int32_t r = 0; r < std::min(source.rows(), (rows + 1) / 2); ++r) {
    const float* const in = source.Row(r);
    float* const out = destination->Row(2 * r);
    for (int32_t c = 0; c < std::min(source.columns(), (columns + 1) / 2); ++c) out[2 * c] = in[c];
  }
  FinishBorder(border, destination);
  return true;
}

bool DownsampleMatrix(const MatrixMN& source, MatrixMN* destination, DownsampleMode mode, const Border& border) {
  const int32_t columns = std::max(1, source.columns() / 2), rows = std::max(1, source.rows() / 2);
  // Halved sizes are at least 1, so an empty source would be read below; ResizeMatrix() answers
  // false for it instead.
  if (mode == DownsampleMode::kBilinear || source.IsEmpty()) {
    return ResizeMatrix(source, destination, columns, rows, ResampleMode::kBilinear, border);
  }
  if (!InitInside(columns, rows, border, destination)) return false;
  for (int32_t r = 0; r < rows; ++r) {
    const float* const in = source.Row(2 * r);
    float* const out = destination->Row(r);
    for (int32_t c = 0; c < columns; ++c) out[c] = in[2 * c];
  }
  FinishBorder(border, destination);
  return true;
}

}  // namespace brisel_mobile_tamm::base::image::imgproc
