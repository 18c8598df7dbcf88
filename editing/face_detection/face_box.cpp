#include "editing/face_detection/face_box.h"

#include <Eigen/LU>
#include <cmath>
#include <utility>
#include <vector>

#include "base/math/trunc_to_int.h"
#include "editing/face_detection/mean_head.h"

namespace brisel_editing_face_detection {
namespace {

const Eigen::Vector3f kHeadCenter(0, 0, 1.6f);  // of the mean head

// How far the box reaches from the centre, in sums of the head's two scales.
constexpr float kToTop = 2.2f, kToOtherSides = 1.66f;

}  // namespace

void SetPoint(float x, float y, brisel_editing_core::CompactFaceParams::Point* point) {
  point->set_x(brisel_mobile_tamm::base::TruncToInt(std::round(x)));
  point->set_y(brisel_mobile_tamm::base::TruncToInt(std::round(y)));
}

bool FillFaceParams(const LandmarkPoints& landmarks, brisel_editing_core::CompactFaceParams::BoundingBox* box) {
  std::vector<std::pair<Eigen::Vector3f, Eigen::Vector2f>> pairs;
  Eigen::Vector3f head_mean = Eigen::Vector3f::Zero();
  Eigen::Vector2f image_mean = Eigen::Vector2f::Zero();
  for (const HeadLandmark& in_head : kMeanHead) {
    const auto landmark = landmarks.find(in_head.id);
    if (landmark == landmarks.end()) continue;
    const Eigen::Vector3f position(in_head.x, in_head.y, in_head.z);
    pairs.emplace_back(position, landmark->second);
    head_mean += position;
    image_mean += landmark->second;
  }
  if (pairs.size() < 3) return false;
  head_mean /= pairs.size();
  image_mean /= pairs.size();

  Eigen::Matrix3f spread = Eigen::Matrix3f::Zero();
  Eigen::Matrix<float, 2, 3> relation = Eigen::Matrix<float, 2, 3>::Zero();
  for (const auto& [in_head, in_image] : pairs) {
    const Eigen::RowVector3f from_mean = (in_head - head_mean).transpose();
    spread += from_mean.transpose() * from_mean;
    relation += (in_image - image_mean) * from_mean;
  }
  // In one plane the determinant is 0 but for rounding; all main landmarks together have 0.26 of the cube.
  if (spread.determinant() < 1e-4f * std::pow(spread.trace() / 3, 3.0f)) return false;

  const Eigen::Matrix<float, 2, 3> to_image = relation * spread.inverse();
  const Eigen::Vector2f center = to_image * (kHeadCenter - head_mean) + image_mean;
  const float unit = to_image.row(0).norm() + to_image.row(1).norm();
  if (!center.allFinite() || !std::isfinite(unit)) return false;
  SetPoint(center.x() - kToOtherSides * unit, center.y() - kToTop * unit, box->mutable_top_left());
  SetPoint(center.x() + kToOtherSides * unit, center.y() + kToOtherSides * unit, box->mutable_bottom_right());
  return true;
}

}  // namespace brisel_editing_face_detection
