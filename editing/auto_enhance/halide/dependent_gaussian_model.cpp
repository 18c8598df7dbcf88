/*
 * Fits a gaussian with freely turned axes to a cloud of points and maps points into another such
 * gaussian. AddPoint gathers sums, and Finalize turns them into a mean, axes and spreads;
 * LoadFromProto fills in the same three directly. Both end in BecomeReady, which opens the model
 * for measuring, storing and mapping. SetTarget needs two ready models and works out a single
 * matrix, which TransformToTarget then applies to each point.
 */
#include "editing/auto_enhance/halide/dependent_gaussian_model.h"

#include <Eigen/Eigenvalues>
#include <cmath>

namespace brisel_editing_auto_enhance_halide {

using Eigen::MatrixXd, Eigen::MatrixXf, Eigen::VectorXd, Eigen::VectorXf;
using Result = DependentGaussianModel::Result;

Result DependentGaussianModel::LoadFromProto(const Data& data) {
  // All checks come before Reset, so refused data leave the old model and its target as they were.
  if (data.num_samples() < 0) return INVALID;
  if (data.num_samples() == 0) return NO_POINTS;
  const int dimension = data.dimension();
  // The product is taken in 64 bits because a dimension of 50000 already gives 2.5 billion, too
  // much for an int.
  if (dimension < 1 || data.mean_size() != dimension || data.scale_size() != dimension ||
      data.transform_size() != int64_t{dimension} * dimension) {
    return SIZE_MISMATCH;
  }
  Reset();
  count_ = data.num_samples();
  dimension_ = dimension;
  mean_ = Eigen::Map<const VectorXf>(data.mean().data(), dimension);
  spreads_ = Eigen::Map<const VectorXf>(data.scale().data(), dimension);
  // Eigen stores matrices by column, so the data hold one axis after the other, as WriteToProto
  // writes them.
  axes_ = Eigen::Map<const MatrixXf>(data.transform().data(), dimension, dimension);
  BecomeReady();
  return SUCCESS;
}

Result DependentGaussianModel::WriteToProto(Data* data) const {
  if (!ready_) return NOT_READY;
  data->set_num_samples(count_);
  data->set_dimension(dimension_);
  data->mutable_mean()->Assign(mean_.begin(), mean_.end());
  data->mutable_scale()->Assign(spreads_.begin(), spreads_.end());
  data->mutable_transform()->Assign(axes_.data(), axes_.data() + axes_.size());
  return SUCCESS;
}

Result DependentGaussianModel::CopyFrom(const DependentGaussianModel& other) {
  // Copying a model to itself keeps its target, unlike any other copy.
  if (this == &other) return SUCCESS;
  if (!other.ready_) return NOT_READY;
  *this = other;
  has_target_ = false;
  return SUCCESS;
}

Result DependentGaussianModel::AddPoint(const Point& point) {
  if (ready_) return ALREADY_READY;
  if (point.size() == 0) return INVALID;
  // The first point settles the dimension for all that follow, until a Reset.
  if (count_ == 0) {
    dimension_ = static_cast<int>(point.size());
    first_point_ = point;
    offset_sum_ = VectorXd::Zero(dimension_);
    product_sum_ = MatrixXd::Zero(dimension_, dimension_);
  }
  if (point.size() != dimension_) return SIZE_MISMATCH;
  ++count_;
  // Offsets from the first point stay small where the colours lie close together, so the
  // subtraction in Finalize loses fewer digits than it would with raw values.
  const auto offset = point.cast<double>() - first_point_.cast<double>();
  offset_sum_ += offset;
  for (int i = 0; i < dimension_; ++i) product_sum_.col(i) += offset[i] * offset;
  return SUCCESS;
}

Result DependentGaussianModel::Finalize() {
  if (ready_) return ALREADY_READY;
  // Without any points the dimension is 0 as well, so that case passes here and gets its own
  // answer below.
  if (count_ < dimension_) return SIZE_MISMATCH;
  if (count_ < 1) return NO_POINTS;
  const VectorXd mean_offset = offset_sum_ / count_;
  // The mean of the products less the product of the means. In one dimension, offsets 0 and 2 give
  // 4 / 2 - 1 * 1 = 1.
  const MatrixXd covariance = product_sum_ / count_ - mean_offset * mean_offset.transpose();
  const Eigen::SelfAdjointEigenSolver<MatrixXd> solver(covariance);  // the widest axis last
  mean_ = (first_point_.cast<double>() + mean_offset).cast<float>();
  // Rounding can push an eigenvalue of a flat distribution slightly below zero, and its root would
  // be NaN. Spreads and axes are both reversed so that they still belong together.
  spreads_ = solver.eigenvalues().reverse().cwiseMax(0).cwiseSqrt().cast<float>();
  axes_ = solver.eigenvectors().rowwise().reverse().cast<float>();
  BecomeReady();
  return SUCCESS;
}

void DependentGaussianModel::BecomeReady() {
  constexpr float kTwoPi = 6.2831855f;
  // One over the root of 2 pi for each dimension, about 0.0635 for three. dimension_ must be set
  // by now.
  normalizer_ = 1 / std::pow(kTwoPi, dimension_ * 0.5f);
  ready_ = true;
}

float DependentGaussianModel::DistanceAlong(int axis, const Point& point) const {
  // An offset of (6, 4, 8) along the axis (0.6, 0, 0.8) measures 10; with a spread of 10 that is a
  // distance of 1.
  return axes_.col(axis).dot(point - mean_) / spreads_[axis];
}

Result DependentGaussianModel::Project(const Point& point, Eigen::Ref<VectorXf> distances) const {
  if (!ready_) return NOT_READY;
  if (point.size() != dimension_ || distances.size() != dimension_) return SIZE_MISMATCH;
  for (int axis = 0; axis < dimension_; ++axis) distances[axis] = DistanceAlong(axis, point);
  return SUCCESS;
}

float DependentGaussianModel::ComputeProbability(const Point& point) const {
  if (!ready_ || point.size() != dimension_) return -1;
  float squares = 0;
  for (int axis = 0; axis < dimension_; ++axis) {
    const float distance = DistanceAlong(axis, point);
    squares += distance * distance;
  }
  return normalizer_ * std::exp(-0.5f * squares);
}

Result DependentGaussianModel::SetTarget(const DependentGaussianModel& target, bool keep_first_axis) {
  // This comes before the check for readiness, so an empty target counts as a wrong size.
  if (dimension_ != target.dimension_) return SIZE_MISMATCH;
  if (!ready_ || !target.ready_) return NOT_READY;

  // An axis has no direction by itself, and colours must not end up mirrored.
  for (int axis = 0; axis < dimension_; ++axis) {
    // Turning an axis around leaves the distribution the same but changes the sign of what Project
    // returns for it. It has to happen before the matrix is built from the axes.
    if (axes_.col(axis).dot(target.axes_.col(axis)) < 0) axes_.col(axis) *= -1;
  }
  target_mean_ = target.mean_;
  // Axes are paired by rank, widest with widest. Spreads of 10 here and 20 in the target give a
  // scale of 2.
  VectorXf scale = target.spreads_.cwiseQuotient(spreads_);
  MatrixXf axes = target.axes_;
  if (keep_first_axis) {
    scale.tail(dimension_ - 1).setOnes();
    axes.rightCols(dimension_ - 1) = axes_.rightCols(dimension_ - 1);
  }
  // Read from the right: measure the offset along the model's own axes, stretch each part, and lay
  // it out along the new axes.
  transform_ = axes * scale.asDiagonal() * axes_.transpose();
  has_target_ = true;
  return SUCCESS;
}

Result DependentGaussianModel::TransformToTarget(const Point& point, Eigen::Ref<VectorXf> transformed) const {
  if (!ready_) return NOT_READY;
  if (!has_target_) return NO_TARGET;
  if (point.size() != dimension_ || transformed.size() != dimension_) return SIZE_MISMATCH;
  // lazyProduct works out the entries while the sum is written, without a temporary for the
  // product.
  transformed = target_mean_ + transform_.lazyProduct(point - mean_);
  return SUCCESS;
}

}  // namespace brisel_editing_auto_enhance_halide
