#pragma once

#include <vector>

#include "editing/auto_enhance/redeye/colors.h"

namespace brisel_editing_auto_enhance_halide::redeye {

// Up to five colours that stand for those at the region's points: the centres of a k-means clustering.
std::vector<Color> ClusterColors(const ColorImage& image, const Region& region);

// How far each pixel is from the nearest of the colours: 0 for the same, 1 from 90 units on.
FloatMap ColorDistanceMap(const ColorImage& image, const std::vector<Color>& colors);

}  // namespace brisel_editing_auto_enhance_halide::redeye
