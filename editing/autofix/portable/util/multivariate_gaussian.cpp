#include "editing/autofix/portable/util/multivariate_gaussian.h"

#include <cmath>

#include "base/port/logging.h"

namespace brisel_editing_autofix {
namespace {

using RowMajorMatrix = Eigen::Matrix<double, Eigen::Dynamic, Eigen::Dynamic, Eigen::RowMajor>;

// The size is checked here, since the values are then read without a look at their number.
bool HasSize(const GMatrixData& matrix, int rows, int cols) {
  return matrix.rows() == rows && matrix.cols() == cols && matrix.values_size() == int64_t{rows} * cols;
}

Eigen::MatrixXf ToMatrix(const GMatrixData& matrix) {
  return Eigen::Map<const RowMajorMatrix>(matrix.values().data(), matrix.rows(), matrix.cols()).cast<float>();
}

}  // namespace

bool MultivariateGaussian::ReadFromProto(const MultivariateGaussianData& data) {
  *this = {};
  const int dimension = data.dimension();
  if (dimension < 1 || !HasSize(data.mean(), dimension, 1) ||
      !HasSize(data.inverse_covariance(), dimension, dimension) || !(data.normalizer() > 0)) {
    LOG(ERROR) << "MultivariateGaussian::ReadFromProto bad data";
    return false;
  }
  mean_ = ToMatrix(data.mean());
  inverse_covariance_ = ToMatrix(data.inverse_covariance());
  normalizer_ = static_cast<float>(data.normalizer());
  return true;
}

bool MultivariateGaussian::ComputeProbability(const std::vector<float>& x, float* probability) const {
  if (dimension() == 0 || x.size() != static_cast<size_t>(dimension())) return false;
  const Eigen::VectorXf deviation = Eigen::Map<const Eigen::VectorXf>(x.data(), dimension()) - mean_;
  const float distance = deviation.dot(inverse_covariance_ * deviation);
  *probability = std::exp(-0.5f * distance) * normalizer_;
  return true;
}

}  // namespace brisel_editing_autofix
