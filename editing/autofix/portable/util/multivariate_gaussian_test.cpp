#include "editing/autofix/portable/util/multivariate_gaussian.h"

#include <gtest/gtest.h>

#include <cmath>

namespace brisel_editing_autofix {
namespace {

GMatrixData Matrix(int rows, int cols, std::initializer_list<double> values) {
  GMatrixData matrix;
  matrix.set_rows(rows);
  matrix.set_cols(cols);
  for (double value : values) matrix.add_values(value);
  return matrix;
}

MultivariateGaussianData Gaussian() {
  MultivariateGaussianData data;
  *data.mutable_mean() = Matrix(2, 1, {1, 2});
  *data.mutable_inverse_covariance() = Matrix(2, 2, {2, 1, 0, 3});
  data.set_dimension(2);
  data.set_normalizer(0.5);
  return data;
}

TEST(MultivariateGaussian, GivesTheDensity) {
  MultivariateGaussian gaussian;
  float density = 0;
  EXPECT_FALSE(gaussian.ComputeProbability({}, &density));
  ASSERT_TRUE(gaussian.ReadFromProto(Gaussian()));
  EXPECT_TRUE(gaussian.ComputeProbability({1, 2}, &density));
  EXPECT_EQ(density, 0.5f);
  EXPECT_TRUE(gaussian.ComputeProbability({2, 4}, &density));
  EXPECT_FLOAT_EQ(density, 0.5f * std::exp(-0.5f * (2 + 2 + 12)));
  EXPECT_FALSE(gaussian.ComputeProbability({1, 2, 3}, &density));
}

TEST(MultivariateGaussian, RefusesDataThatDontFit) {
  void (*const faults[])(MultivariateGaussianData*) = {
      [](auto* data) {
        *data->mutable_mean() = Matrix(1, 2, {1, 2});
      },
      [](auto* data) { data->mutable_inverse_covariance()->mutable_values()->RemoveLast(); },
      [](auto* data) { data->set_dimension(3); },
      [](auto* data) { data->set_normalizer(0); },
      [](auto* data) { data->set_normalizer(NAN); },
      [](auto* data) { data->Clear(); },
  };
  for (const auto& fault : faults) {
    MultivariateGaussianData data = Gaussian();
    fault(&data);
    MultivariateGaussian gaussian;
    EXPECT_FALSE(gaussian.ReadFromProto(data)) << &fault - faults;
  }
}

}  // namespace
}  // namespace brisel_editing_autofix
