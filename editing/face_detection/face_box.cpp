#include "editing/face_detection/face_box.h"

#include <Eigen/LU>
#include <cmath>
#include <utility>
#include <vector>

#include "base/math/trunc_to_int.h"

namespace brisel_editing_face_detection {
namespace {

// The mean head: landmarks seen from the front, x to the right, y down, z away from the viewer. The unit is half the
// distance between the eyes.
const struct {
  int id;
  Eigen::Vector3f position;
} kHead[] = {
    {0, {-1, -0.9704f, -0.1984f}},       {1, {1, -0.9704f, -0.1984f}},        {2, {-1.6557f, -1.4325f, -0.0306f}},
    {3, {-0.5152f, -1.4235f, -0.6225f}}, {4, {0.5152f, -1.4235f, -0.6225f}},  {5, {1.6557f, -1.4325f, -0.0306f}},
    {6, {0, -1.0404f, -0.6474f}},        {9, {0, 0.1801f, -1.2607f}},         {10, {0, 0.973f, -0.756f}},
    {11, {0, 1.5332f, -0.6056f}},        {12, {-0.775f, 1.2143f, -0.2015f}},  {13, {0.775f, 1.2143f, -0.2015f}},
    {45, {0, 1.2112f, -0.5823f}},        {240, {-2.2349f, 0.0892f, 2.2298f}}, {241, {2.2336f, 0.0892f, 2.2298f}},
    {304, {-1, -0.9704f, -0.1984f}},     {305, {1, -0.9704f, -0.1984f}},
};
const Eigen::Vector3f kHeadCenter(0, 0, 1.6f);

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
  for (const auto& [id, position] : kHead) {
    const auto landmark = landmarks.find(id);
    if (landmark == landmarks.end()) continue;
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
