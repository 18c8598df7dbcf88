#pragma once

#include <Eigen/Core>
#include <map>

#include "brisel/editing/core/compact_face_params.pb.h"

namespace brisel_editing_face_detection {

// To the nearest pixel, halves away from zero.
void SetPoint(float x, float y, brisel_editing_core::CompactFaceParams::Point* point);

// Landmarks of a face by their ids, in pixels.
using LandmarkPoints = std::map<int, Eigen::Vector2f>;

// Fits a mean head to the landmarks; the box then holds all of it. False, with the box as it was, when the landmarks
// don't tell how the head stands: there are fewer than four of those that it knows, or they lie in one plane.
bool FillFaceParams(const LandmarkPoints& landmarks, brisel_editing_core::CompactFaceParams::BoundingBox* box);

}  // namespace brisel_editing_face_detection
