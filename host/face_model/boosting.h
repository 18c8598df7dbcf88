#pragma once

#include <functional>
#include <random>
#include <vector>

#include "vpf_RectFeature.h"

namespace face_model {

// Square patches as features see them: tables of sums and 1 / the deviation.
class Patches {
 public:
  explicit Patches(int side) : side_(side) {}
  void Add(const uint8_t* pixels, int stride);
  void Append(const Patches& others);
  void Keep(const std::function<bool(size_t)>& wanted);
  size_t size() const { return inverse_deviations_.size(); }
  int table_width() const { return side_ + 1; }
  const uint32_t* table(size_t i) const { return tables_.data() + i * table_width() * table_width(); }
  float inverse_deviation(size_t i) const { return inverse_deviations_[i]; }
  float Activity(const vpf_RectFeature& feature, size_t i) const {
    return feature.activity(table(i), table_width(), inverse_deviation(i));
  }

 private:
  int side_;
  std::vector<uint32_t> tables_;
  std::vector<float> inverse_deviations_;
};

// Trains a cascade of weak classifiers, each on what those before it leave undecided.
class Booster {
 public:
  Booster(int side, int candidates, uint32_t seed);

  // Adds a stage of so many weak classifiers that tells the good patches from the others. Its threshold loses that
  // share of some good patches that it did not learn from.
  void AddStage(const Patches& good, const Patches& others, int weaks, const Patches& unseen_good, float loss);
  // With activities times the factor; the sum is the same without stages, which never rejects.
  vpf_RectFeature Cascade(float factor = 1) const { return Feature(factor, true, 0); }
  vpf_RectFeature Sum(float factor = 1, float offset = 0) const { return Feature(factor, false, offset); }

 private:
  struct Weak {
    std::vector<vpf_Rect> rects;
    float threshold;
    std::vector<float> activities;
    float stage_threshold;
  };

  vpf_RectFeature Feature(float factor, bool has_stages, float offset) const;

  int side_;
  std::mt19937 random_;
  std::vector<std::vector<vpf_Rect>> candidates_;
  std::vector<Weak> weaks_;
};

}  // namespace face_model
