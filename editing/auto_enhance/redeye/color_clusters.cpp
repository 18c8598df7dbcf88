#include "editing/auto_enhance/redeye/color_clusters.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace brisel_editing_auto_enhance_halide::redeye {
namespace {

constexpr size_t kMostClusters = 5;
constexpr int kMostPasses = 100;

struct Cluster {
  Color center;
  int count = 0;
  double spread = 0;  // root of the mean squared distance from the centre
};
using Clusters = std::vector<Cluster>;

Color OffsetColor(Color color, int offset) {
  const auto add = [offset](int channel) { return static_cast<uint8_t>(std::clamp(channel + offset, 0, 255)); };
  return {add(color.red), add(color.green), add(color.blue)};
}

// Gives each colour to the nearest centre, the first of equals, and moves the centres to the middle of what they got.
void UpdateClusters(const std::vector<Color>& colors, Clusters* clusters) {
  struct Sums {
    int count = 0;
    double squares = 0, red = 0, green = 0, blue = 0;
  };
  std::vector<Sums> sums(clusters->size());
  for (const Color color : colors) {
    size_t nearest = 0;
    int least = std::numeric_limits<int>::max();
    for (size_t i = 0; i < clusters->size(); ++i) {
      const int distance = ColorDistanceSquared(color, (*clusters)[i].center);
      if (distance >= least) continue;
      least = distance;
      nearest = i;
    }
    Sums& sum = sums[nearest];
    ++sum.count;
    sum.squares += least;
    sum.red += color.red;
    sum.green += color.green;
    sum.blue += color.blue;
  }
  for (size_t i = 0; i < clusters->size(); ++i) {
    Cluster& cluster = (*clusters)[i];
    const Sums& sum = sums[i];
    cluster.count = sum.count;
    cluster.spread = 0;
    if (sum.count == 0) continue;
    cluster.spread = std::sqrt(sum.squares / sum.count);
    cluster.center = {static_cast<uint8_t>(sum.red / sum.count), static_cast<uint8_t>(sum.green / sum.count),
                      static_cast<uint8_t>(sum.blue / sum.count)};
  }
}

void Remove(Clusters* clusters, size_t i) {
  (*clusters)[i] = clusters->back();
  clusters->pop_back();
}

// Replaces each empty cluster by one half of the largest. Returns how many there were.
int SplitLargestForEmpty(Clusters* clusters) {
  int empty = 0;
  for (size_t i = 0; i < clusters->size(); ++i) {
    if ((*clusters)[i].count > 0) continue;
    ++empty;
    Remove(clusters, i);
    Cluster& largest = *std::max_element(clusters->begin(), clusters->end(),
                                         [](const Cluster& a, const Cluster& b) { return a.count < b.count; });
    const int offset = static_cast<int>(largest.spread / 3);
    const Color center = largest.center;
    largest.center = OffsetColor(center, -offset);
    clusters->push_back({OffsetColor(center, offset)});
  }
  return empty;
}

int CountEmpty(const Clusters& clusters) {
  return std::count_if(clusters.begin(), clusters.end(), [](const Cluster& cluster) { return cluster.count == 0; });
}

double MeanSpread(const Clusters& clusters) {
  double sum = 0;
  int count = 0;
  for (const Cluster& cluster : clusters) {
    sum += cluster.count * cluster.spread;
    count += cluster.count;
  }
  return sum / count;
}

}  // namespace

std::vector<Color> ClusterColors(const ColorImage& image, const Region& region) {
  const std::vector<Color> colors = ColorsAt(image, region);
  Clusters clusters(std::min(colors.size(), kMostClusters));
  for (size_t i = 0; i < clusters.size(); ++i) clusters[i].center = colors[i * (colors.size() / clusters.size())];

  double previous = -1;  // the first pass never counts as the last
  for (int pass = 0; pass < kMostPasses && !colors.empty(); ++pass) {
    UpdateClusters(colors, &clusters);
    const int empty = SplitLargestForEmpty(&clusters);
    if (empty > 0) UpdateClusters(colors, &clusters);
    const bool split_helped = CountEmpty(clusters) < empty;
    const double spread = MeanSpread(clusters);
    if (spread <= 0) break;
    if (!split_helped && static_cast<float>((previous - spread) / previous) < 0.05) break;
    previous = spread;
  }

  std::vector<Color> centers;
  for (const Cluster& cluster : clusters) {
    if (cluster.count > 0) centers.push_back(cluster.center);
  }
  return centers;
}

FloatMap ColorDistanceMap(const ColorImage& image, const std::vector<Color>& colors) {
  FloatMap distances(image.width, image.height);
  std::transform(image.pixels.begin(), image.pixels.end(), distances.pixels.begin(), [&](Color pixel) {
    int least = std::numeric_limits<int>::max();
    for (const Color color : colors) least = std::min(least, ColorDistanceSquared(pixel, color));
    return std::min(1.0f, static_cast<float>(std::sqrt(static_cast<double>(least)) * (1 / 3.0)) * (1 / 30.0f));
  });
  return distances;
}

}  // namespace brisel_editing_auto_enhance_halide::redeye
