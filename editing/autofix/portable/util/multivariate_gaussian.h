#pragma once

#include <Eigen/Core>
#include <vector>

#include "brisel/editing/autofix/util/multivariate_gaussian.pb.h"

namespace brisel_editing_autofix {

// Tells how well a vector of features fits a kind of content.
class MultivariateGaussian {
 public:
  // False, and the gaussian is empty, when the sizes of the data don't agree or its factor isn't positive.
  bool ReadFromProto(const MultivariateGaussianData& data);

  int dimension() const { return static_cast<int>(mean_.size()); }

  // The density at x. False when the gaussian is empty or x has another dimension.
  bool ComputeProbability(const std::vector<float>& x, float* probability) const;

 private:
  Eigen::VectorXf mean_;
  Eigen::MatrixXf inverse_covariance_;
  float normalizer_ = 0;
};

}  // namespace brisel_editing_autofix
