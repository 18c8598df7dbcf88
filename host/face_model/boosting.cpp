/*
 * Learns by boosting to tell good square patches from others. Patches are kept as tables of sums;
 * a pattern of rectangles gives each patch a value, which falls into one of a few bins. Each round
 * takes the pattern whose weighted bins separate the two kinds best, and the activities of its
 * bins, added to each patch's running sum, set the weights of the next round. Classifiers pile up
 * over the calls of AddStage(), and Feature() turns them into a vpf_RectFeature. Lists that cover
 * both kinds hold the good patches first.
 */
#include "host/face_model/boosting.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "eim_Scaling.h"
#include "host/face_model/parallel.h"

namespace face_model {
namespace {

constexpr int kBins = 16;

// Rectangles whose weights cancel out on a plain patch: halves, thirds, a middle, and a chequerboard.
std::vector<vpf_Rect> RandomPattern(int side, std::mt19937* random) {
  constexpr struct {
    int columns, rows;
    bool middle;
  } kPatterns[] = {{2, 1, false}, {1, 2, false}, {3, 1, true}, {1, 3, true}, {2, 2, false}, {3, 3, true}};
  const auto pick = [random](int first, int last) { return std::uniform_int_distribution<int>(first, last)(*random); };
  const auto& pattern = kPatterns[pick(0, 5)];
  const int width = pick(1, side / pattern.columns), height = pick(1, side / pattern.rows);
  // Cells of fewer than 4 pixels are drawn anew.
  if (width * height < 4) return RandomPattern(side, random);
  const int x = pick(0, side - width * pattern.columns), y = pick(0, side - height * pattern.rows);
  // With this weight the whole rectangle adds its mean, and the rectangles after it take the same
  // amount away. For two halves of 10 pixels each, the weight is 1 / 20: the whole counts 20 / 20
  // and the first half -2 * 10 / 20, which leaves 0 on a plain patch.
  const float cells = float(pattern.columns * pattern.rows), weight = 1 / (float(width * height) * cells);
  std::vector<vpf_Rect> rects = {{x, y, width * pattern.columns, height * pattern.rows, weight}};
  if (pattern.middle) {
    rects.push_back(
        {x + width * (pattern.columns / 2), y + height * (pattern.rows / 2), width, height, -cells * weight});
  } else {
    rects.push_back({x, y, width, height, -2 * weight});
    if (cells == 4) rects.push_back({x + width, y + height, width, height, -2 * weight});
  }
  return rects;
}

// The weights cancel, so brightness drops out, and the factor at the end removes contrast.
float Value(const std::vector<vpf_Rect>& rects, const Patches& patches, size_t i) {
  const int stride = patches.table_width();
  float sum = 0;
  for (const vpf_Rect& rect : rects) {
    const uint32_t* const top = patches.table(i) + rect.y * stride + rect.x;
    const uint32_t* const bottom = top + rect.height * stride;
    // Four corners of the table give the sum of a rectangle of any size. Unsigned steps in between
    // may wrap around, which the conversion to int32_t undoes.
    sum += rect.weight * float(int32_t(top[0] - top[rect.width] - bottom[0] + bottom[rect.width]));
  }
  return sum * patches.inverse_deviation(i);
}

// Each bin and its neighbours count: few faces must do for many.
void Smooth(float* bins) {
  // The bins are overwritten in place, so this keeps the left neighbour's old value. The end bins
  // stand in for their missing neighbours, which preserves the total: 4, 0, 0 becomes 3, 1, 0.
  float before = bins[0];
  for (int i = 0; i < kBins; ++i) {
    const float here = bins[i], after = bins[std::min(i + 1, kBins - 1)];
    bins[i] = (before + 2 * here + after) / 4;
    before = here;
  }
}

// The patches' places in a candidate's table, good ones first.
struct Binning {
  float low = 0, width = 1;
  std::vector<uint8_t> bins;
};

Binning BinningOf(const std::vector<vpf_Rect>& rects, const Patches& good, const Patches& others) {
  std::vector<float> values;
  for (const Patches* patches : {&good, &others}) {
    for (size_t i = 0; i < patches->size(); ++i) values.push_back(Value(rects, *patches, i));
  }
  std::vector<float> sorted;
  // A seventh of the values is enough to estimate the range. There must be at least one patch.
  for (size_t i = 0; i < values.size(); i += 7) sorted.push_back(values[i]);
  std::sort(sorted.begin(), sorted.end());
  // Leaves out about 2% at each end, so that a few extreme values don't stretch the bins.
  const float low = sorted[sorted.size() / 50], high = sorted[sorted.size() - 1 - sorted.size() / 50];
  Binning binning;
  // The range takes 14 bins, which leaves one at each end for what lies outside. From 0 to 14 the
  // width is 1 and low becomes -1, so 0 goes to bin 1 and -5 is clamped to bin 0. The minimum
  // avoids a division by zero when all values are equal.
  binning.width = std::max(1e-3f, (high - low) / (kBins - 2));
  binning.low = low - binning.width;
  for (const float value : values) {
    binning.bins.push_back(uint8_t(std::clamp((value - binning.low) / binning.width, 0.0f, kBins - 1.0f)));
  }
  return binning;
}

// What is still taken for the other kind counts most. All good patches together, which come first, count as much as all
// others.
std::vector<float> Weights(const std::vector<float>& sums, size_t goods) {
  std::vector<float> weights(sums.size());
  const auto weigh = [&](size_t begin, size_t end, float sign) {
    const auto [least, most] = std::minmax_element(sums.begin() + begin, sums.begin() + end);
    const float top = sign > 0 ? *least : *most;  // keeps the numbers small
    double total = 0;
    // A good patch weighs more the lower its sum, another one the higher. Good patches with sums 0
    // and 2 get 1 and 0.14, which are then scaled to 0.88 and 0.12.
    for (size_t k = begin; k < end; ++k) total += weights[k] = std::exp(sign * (top - sums[k]));
    for (size_t k = begin; k < end; ++k) weights[k] = float(weights[k] / total);
  };
  weigh(0, goods, 1);
  weigh(goods, sums.size(), -1);
  return weights;
}

// How much of both kinds falls into each bin. The error is how much they overlap.
struct Shares {
  float error = 0;
  float good[kBins] = {}, other[kBins] = {};
};

Shares SharesOf(const Binning& binning, const std::vector<float>& weights, size_t goods) {
  Shares shares;
  for (size_t k = 0; k < weights.size(); ++k) (k < goods ? shares.good : shares.other)[binning.bins[k]] += weights[k];
  Smooth(shares.good);
  Smooth(shares.other);
  // Both kinds total 1, so this is 1 for equal distributions and 0 if no bin holds both.
  for (int bin = 0; bin < kBins; ++bin) shares.error += std::sqrt(shares.good[bin] * shares.other[bin]);
  return shares;
}

}  // namespace

void Patches::Add(const uint8_t* pixels, int stride) {
  eim_ByteImage patch(side_, side_);
  for (int y = 0; y < side_; ++y) std::copy_n(pixels + int64_t(y) * stride, side_, patch.row(y));
  eim_IntImage sums, squares;
  eim_integrate(patch, sums, squares);
  const double count = side_ * side_, sum = uint32_t(sums.row(side_)[side_]),
               square = uint32_t(squares.row(side_)[side_]);
  for (int y = 0; y <= side_; ++y) tables_.insert(tables_.end(), sums.row(y), sums.row(y) + side_ + 1);
  // This is the variance times count squared, hence the count in the next line. A flat patch gets
  // 0, which makes its pattern values 0 instead of dividing by zero.
  const double variance = square * count - sum * sum;
  inverse_deviations_.push_back(variance > 0 ? float(count / std::sqrt(variance)) : 0);
}

void Patches::Append(const Patches& others) {
  tables_.insert(tables_.end(), others.tables_.begin(), others.tables_.end());
  inverse_deviations_.insert(inverse_deviations_.end(), others.inverse_deviations_.begin(),
                             others.inverse_deviations_.end());
}

// Collects into a new set, so that wanted() can still look up patches of this one by their index.
void Patches::Keep(const std::function<bool(size_t)>& wanted) {
  Patches kept(side_);
  for (size_t i = 0; i < size(); ++i) {
    if (!wanted(i)) continue;
    kept.tables_.insert(kept.tables_.end(), table(i), table(i + 1));
    kept.inverse_deviations_.push_back(inverse_deviations_[i]);
  }
  *this = std::move(kept);
}

Booster::Booster(int side, int candidates, uint32_t seed) : side_(side), random_(seed) {
  for (int i = 0; i < candidates; ++i) candidates_.push_back(RandomPattern(side, &random_));
}

void Booster::AddStage(const Patches& good, const Patches& others, int weaks, const Patches& unseen_good, float loss) {
  const size_t goods = good.size(), count = goods + others.size();
  std::vector<Binning> binnings(candidates_.size());
  // Bins depend on the patches but not on their weights, so one pass serves all rounds of the
  // stage.
  ForEach(candidates_.size(), [&](size_t i) { binnings[i] = BinningOf(candidates_[i], good, others); });

  std::vector<float> sums(count);
  const vpf_RectFeature so_far = Sum();
  // The new stage continues from what earlier ones say. Sum() has no stage ends, so no patch is
  // cut short.
  if (!weaks_.empty()) {
    for (size_t k = 0; k < count; ++k) {
      sums[k] = k < goods ? good.Activity(so_far, k) : others.Activity(so_far, k - goods);
    }
  }

  for (int round = 0; round < weaks; ++round) {
    std::vector<int> tried(candidates_.size());
    std::iota(tried.begin(), tried.end(), 0);
    std::shuffle(tried.begin(), tried.end(), random_);
    // Each round tries a random quarter of the candidates, which saves time and varies the choice.
    // It takes at least 4 candidates.
    tried.resize(tried.size() / 4);

    const std::vector<float> weights = Weights(sums, goods);
    std::vector<Shares> shares(tried.size());
    ForEach(tried.size(), [&](size_t i) { shares[i] = SharesOf(binnings[tried[i]], weights, goods); });
    const auto best = std::min_element(shares.begin(), shares.end(),
                                       [](const Shares& a, const Shares& b) { return a.error < b.error; });
    const int chosen = tried[best - shares.begin()];

    const Binning& binning = binnings[chosen];
    Weak weak;
    weak.rects = candidates_[chosen];
    // In units of the bin width, a step of 1 in the pattern's value leads to the next bin.
    for (vpf_Rect& rect : weak.rects) rect.weight /= binning.width;
    weak.threshold = binning.low / binning.width + 0.5f;
    constexpr float kDoubt = 0.01f;  // what every bin holds of both kinds, so that none is certain
    for (int bin = 0; bin < kBins; ++bin) {
      // Positive where good patches prevail, 0 where both are equal. Shares of 0.2 and 0 give 0.5
      // * log(0.21 / 0.01), about 1.5.
      weak.activities.push_back(0.5f * std::log((best->good[bin] + kDoubt) / (best->other[bin] + kDoubt)));
    }
    weak.stage_threshold = vpf_RectFeature::NO_STAGE_END;
    for (size_t k = 0; k < count; ++k) sums[k] += weak.activities[binning.bins[k]];
    weaks_.push_back(std::move(weak));
  }

  const vpf_RectFeature sum = Sum();
  std::vector<float> unseen;
  for (size_t i = 0; i < unseen_good.size(); ++i) unseen.push_back(unseen_good.Activity(sum, i));
  std::sort(unseen.begin(), unseen.end());
  // Only the last classifier of a stage ends it. With a loss of 0.1 and 25 patches the index is 2,
  // so the two lowest sums fall below the threshold. The loss must be below 1; without unseen
  // patches the stage gets no end.
  if (!unseen.empty()) weaks_.back().stage_threshold = unseen[size_t(loss * float(unseen.size()))];
}

vpf_RectFeature Booster::Feature(float factor, bool has_stages, float offset) const {
  vpf_RectFeature feature(side_, side_, kBins);
  for (const Weak& weak : weaks_) {
    std::vector<float> activities = weak.activities;
    // The offset is shared out evenly, so the full sum moves by offset * factor. Stage thresholds
    // take the factor too, which keeps their decisions the same.
    for (float& activity : activities) activity = (activity + offset / float(weaks_.size())) * factor;
    const bool ends_stage = has_stages && weak.stage_threshold > vpf_RectFeature::NO_STAGE_END;
    feature.add(weak.rects, weak.threshold, activities,
                ends_stage ? weak.stage_threshold * factor : vpf_RectFeature::NO_STAGE_END);
  }
  return feature;
}

}  // namespace face_model
