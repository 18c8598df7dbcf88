#pragma once

#include <Eigen/Core>

#include "brisel/editing/algorithms/face_color/dependent_gaussian_model_data.pb.h"

namespace brisel_editing_auto_enhance_halide {

// How colours spread around their mean: a gaussian with a standard deviation of its own along each of its axes, which
// stand at right angles, the widest first. A model is collected point by point or loaded. It can also carry colours
// over to where they would lie in the distribution of another model, its target.
//
// What fails says why and changes nothing.
class DependentGaussianModel {
 public:
  enum Result {
    SUCCESS = 0,
    NOT_READY = 2,
    ALREADY_READY = 3,  // a complete model takes no more points
    SIZE_MISMATCH = 4,
    NO_POINTS = 5,
    NO_TARGET = 6,
    INVALID = 7,
  };
  using Point = Eigen::Ref<const Eigen::VectorXf>;
  using Data = brisel_editing_algorithms_face_color::DependentGaussianModelData;

  void Reset() { *this = DependentGaussianModel(); }

  Result LoadFromProto(const Data& data);
  Result WriteToProto(Data* data) const;
  Result CopyFrom(const DependentGaussianModel& other);  // without its target

  Result AddPoint(const Point& point);
  Result Finalize();

  bool IsReady() const { return ready_; }
  int count() const { return count_; }
  const Eigen::VectorXf& mean() const { return mean_; }
  const Eigen::MatrixXf& axes() const { return axes_; }  // a column each

  // The distances from the mean along the axes, in standard deviations.
  Result Project(const Point& point, Eigen::Ref<Eigen::VectorXf> distances) const;

  // Up to a factor that depends on the spreads: compare it with the peak. Negative when the model can't tell.
  float ComputeProbability(const Point& point) const;
  float PeakProbability() const { return ready_ ? normalizer_ : -1; }

  // With keep_first_axis, points take no more than the target's mean, first axis and spread there, and keep the others.
  Result SetTarget(const DependentGaussianModel& target, bool keep_first_axis);
  Result TransformToTarget(const Point& point, Eigen::Ref<Eigen::VectorXf> transformed) const;

 private:
  float DistanceAlong(int axis, const Point& point) const;
  void BecomeReady();

  bool ready_ = false;
  int count_ = 0;
  int dimension_ = 0;
  float normalizer_ = 1;
  Eigen::VectorXf mean_, spreads_;
  Eigen::MatrixXf axes_;

  // While points come in: the sums of their offsets from the first one and of the products of these.
  Eigen::VectorXf first_point_;
  Eigen::VectorXd offset_sum_;
  Eigen::MatrixXd product_sum_;

  bool has_target_ = false;
  Eigen::VectorXf target_mean_;
  Eigen::MatrixXf transform_;
};

}  // namespace brisel_editing_auto_enhance_halide
