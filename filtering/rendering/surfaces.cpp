#include "filtering/rendering/surfaces.h"

#include <algorithm>
#include <cmath>

#include "filtering/rendering/sweep.h"

namespace brisel_mobile_tamm::filtering::rendering {
namespace {

using base::image::ImageDataWrapper;
using base::image::PixelVector;
using base::thread::WorkerThreadPool;

// Of the channel that changes most.
float Change(PixelVector from, PixelVector to) {
  const PixelVector d = to - from;
  const float least = std::min({d[0], d[1], d[2]}), most = std::max({d[0], d[1], d[2]});
  return most > -least ? most : least;
}

// How much all three go the same way.
float Common(float a, float b, float c) { return std::max({std::min({a, b, c}), -std::max({a, b, c}), 0.0f}); }

float SmoothStep(float from, float to, float x) {
  const float t = std::clamp((x - from) / (to - from), 0.0f, 1.0f);
  return t * t * (3 - 2 * t);
}

// By its hue and by how full it is. Light skin is never as full as a sunset, dark skin may look purple in the shade.
float LooksLikeSkin(PixelVector colour) {
  const float red = colour[0], green = colour[1], blue = colour[2], warm = std::max(red - std::min(green, blue), 0.1f);
  const float fullness = warm / std::max(red, 1.0f), hue = (green - blue) / warm;
  const float purplest = SmoothStep(80, 150, red) - 1;
  return SmoothStep(0.08f, 0.22f, fullness) * (1 - SmoothStep(0.65f, 0.85f, fullness)) *
         SmoothStep(purplest, 0.2f, hue) * (1 - SmoothStep(0.5f, 0.68f, hue)) * SmoothStep(8, 30, red) *
         (1 - SmoothStep(110, 160, warm));
}

}  // namespace

Surfaces::Surfaces(const ImageDataWrapper& picture, WorkerThreadPool* pool)
    : width_(picture.width()), height_(picture.height()), size_(std::max(width_, height_)), pool_(pool) {
  for (int y = 0; y < height_; ++y) {
    for (int x = 0; x < width_; ++x) colours_.push_back(base::image::LoadPixel(picture.PixelPointer(x, y)));
  }
  RemoveSpecks();
  // Noise changes the colour by a few levels from pixel to pixel, an edge by many. It goes in a hundredth of the
  // picture.
  Flow(Link([&](float difference) { return std::exp(-100 / size_ - difference * difference / 144); }), 0, 2, &colours_);
  // Without noise small changes count too: many of them in a row are as good as an edge.
  links_ = Link([&](float difference) { return std::exp(-0.5f / size_ - difference / 200); });
  FindPlainness();
  FindLightAndSkin();
  FadeMasks();
}

// Stars lie on their sky. As edges they would leave a stripe each, where the flow begins anew behind them. What is left
// is no brighter or darker than all of a ring around it.
void Surfaces::RemoveSpecks() {
  constexpr int kRadius = 2;
  const std::vector<PixelVector> colours = colours_;
  pool_->RunBands(std::max(height_ - 2 * kRadius, 0), [&](int first, int end) {
    for (int y = first + kRadius; y < end + kRadius; ++y) {
      for (int x = kRadius; x < width_ - kRadius; ++x) {
        const size_t i = size_t{1} * width_ * y + x;
        PixelVector least = colours[i - kRadius], most = least;
        for (int row = -1; row <= 1; ++row) {
          for (int column = -1; column <= 1; ++column) {
            if (row == 0 && column == 0) continue;
            const PixelVector colour = colours[i + kRadius * (row * width_ + column)];
            least = colour < least ? colour : least;
            most = colour > most ? colour : most;
          }
        }
        PixelVector& colour = colours_[i];
        colour = colour < least ? least : colour > most ? most : colour;
      }
    }
  });
}

// Texture changes everywhere to and fro, a surface only at its edges, which don't count, and one way where light fades.
void Surfaces::FindPlainness() {
  std::vector<PixelVector> changes;
  for (size_t i = 0; i < colours_.size(); ++i) {
    changes.push_back(PixelVector{0, 0, ChangeFromLeft(i), ChangeFromAbove(i)});
  }
  const int reach = size_ / 16;
  for (int y = 0; y < height_; ++y) {
    PixelVector* const row = &changes[size_t{1} * width_ * y];
    const PixelVector* const above = row - size_t{1} * width_ * std::min(reach, y);
    const PixelVector* const below = row + size_t{1} * width_ * std::min(reach, height_ - 1 - y);
    for (int x = 0; x < width_; ++x) {
      const float across = row[x][2], down = row[x][3], change = std::abs(across) + std::abs(down);
      const float one_way = Common(across, row[std::max(x - reach, 0)][2], row[std::min(x + reach, width_ - 1)][2]) +
                            Common(down, above[x][3], below[x][3]);
      const float weight = 0.001f + std::exp(-change * change / 144);
      row[x][0] = (change - one_way) * weight, row[x][1] = weight;
    }
  }
  Flow(links_, 3, 7, &changes);
  for (const PixelVector& change : changes) {
    plainness_.push_back(1 - SmoothStep(1.2f, 1.9f, change[0] / change[1] * size_ / 512));
  }
}

void Surfaces::FindLightAndSkin() {
  std::vector<PixelVector> around;
  for (const PixelVector& colour : colours_) {
    around.push_back(PixelVector{(colour[0] + colour[1] + colour[2]) / 3, LooksLikeSkin(colour), 0, 0});
  }
  // Up to the next edge, since colours that only just look like skin would make patches on faces and walls.
  Flow(Link([&](float difference) { return std::exp(-8 / size_ - difference * difference / 36); }), 0, 2, &around);
  for (PixelVector& pixel : around) {
    light_.push_back(pixel[0]);
    skin_.push_back(SmoothStep(0.2f, 0.8f, pixel[1]));
    pixel = PixelVector{} + skin_.back();
  }
  // Over edges, for eyes and teeth.
  Flow(Link([passage = std::exp(-35 / size_)](float) { return passage; }), 0, 2, &around);
  for (size_t i = 0; i < skin_.size(); ++i) skin_[i] = std::max(skin_[i], SmoothStep(0.45f, 0.7f, around[i][0]));
}

// Skies pass through the colours of skin, and near lights they change as fast as texture. Where that begins no edge may
// show.
void Surfaces::FadeMasks() {
  std::vector<PixelVector> masks;
  for (size_t i = 0; i < skin_.size(); ++i) masks.push_back(PixelVector{plainness_[i], skin_[i], 0, 0});
  Flow(Link([&](float difference) { return std::exp(-4 / size_ - difference * difference / 16); }), 0, 4, &masks);
  for (size_t i = 0; i < masks.size(); ++i) plainness_[i] = masks[i][0], skin_[i] = masks[i][1];
}

float Surfaces::ChangeFromLeft(size_t i) const { return i % width_ > 0 ? Change(colours_[i - 1], colours_[i]) : 0; }

float Surfaces::ChangeFromAbove(size_t i) const {
  return i >= static_cast<size_t>(width_) ? Change(colours_[i - width_], colours_[i]) : 0;
}

template <class Passage>
Surfaces::Links Surfaces::Link(const Passage& passage) const {
  Links links{std::vector<float>(colours_.size()), std::vector<float>(colours_.size())};
  pool_->RunBands(height_, [&](int first, int end) {
    for (size_t i = size_t{1} * width_ * first; i < size_t{1} * width_ * end; ++i) {
      links.left[i] = passage(std::abs(ChangeFromLeft(i)));
      links.above[i] = passage(std::abs(ChangeFromAbove(i)));
    }
  });
  return links;
}

// Once for all sweeps of a round: within their steps it would cost half as much time again.
void Surfaces::Links::HalveReach() {
  for (std::vector<float>* passages : {&left, &above}) {
    for (float& passage : *passages) passage *= passage;
  }
}

// Each round reaches half as far as the one before it, and stops at edges half as strong. The first rounds even out,
// the last ones take away the stripes that sweeps along rows and columns leave.
void Surfaces::Flow(Links links, int first_round, int end_round, std::vector<PixelVector>* values) const {
  for (int round = 0; round < end_round; ++round) {
    if (round > 0) links.HalveReach();
    if (round < first_round) continue;
    for (Direction direction : kAllDirections) {
      const bool is_row = direction == Direction::kRight || direction == Direction::kLeft;
      const bool is_forward = direction == Direction::kRight || direction == Direction::kDown;
      const float* const passages = (is_row ? links.left : links.above).data();
      const size_t to_link = is_forward ? 0 : is_row ? 1 : width_, last = values->size() - 1;
      const auto index = [width = width_](int x, int y) { return size_t{1} * width * y + x; };
      PixelVector* const pixels = values->data();
      Sweep(
          direction, width_, height_, pool_, [=](int x, int y) { return pixels[index(x, y)]; },
          [=](int x, int y, PixelVector* state) {
            const float passage = passages[std::min(index(x, y) + to_link, last)];
            PixelVector& value = pixels[index(x, y)];
            *state = value += (*state - value) * passage;
          });
    }
  }
}

void Surfaces::Even(std::vector<PixelVector>* values) const {
  std::vector<PixelVector> even = *values;
  Flow(links_, 0, 5, &even);
  for (size_t i = 0; i < even.size(); ++i) (*values)[i] += (even[i] - (*values)[i]) * plainness_[i];
}

}  // namespace brisel_mobile_tamm::filtering::rendering
