/*
 * Checks the gaussian model against distributions whose mean, axes and spreads are known
 * beforehand. Spread builds such a model from six points, two on each axis, and most tests start
 * from the one made of kMean and kAxes. They compare its measurements with values worked out by
 * hand, map points to a target and back onto the model itself, and store and reload it. The last
 * two go through the refusals and make sure that a refused call leaves the model usable.
 */
#include "editing/auto_enhance/halide/dependent_gaussian_model.h"

#include <gtest/gtest.h>

#include <cmath>

namespace brisel_editing_auto_enhance_halide {
namespace {

using Eigen::MatrixXf, Eigen::Vector2f, Eigen::Vector3f, Eigen::VectorXf;
using Model = DependentGaussianModel;

constexpr float kTolerance = 1e-4f;

// The axes are the columns, as long as the spread along them.
Model Spread(const Vector3f& mean, const Eigen::Matrix3f& axes) {
  Model model;
  // For an axis of length 10, each of the two points adds 300 to the sum of squares; 600 over six
  // points is a variance of 100, a spread of 10 again. This needs axes at right angles to each
  // other.
  const float reach = std::sqrt(3.0f);  // only two of the six points lie off the mean along an axis
  for (int axis = 0; axis < 3; ++axis) {
    EXPECT_EQ(model.AddPoint(mean + reach * axes.col(axis)), Model::SUCCESS);
    EXPECT_EQ(model.AddPoint(mean - reach * axes.col(axis)), Model::SUCCESS);
  }
  EXPECT_EQ(model.Finalize(), Model::SUCCESS);
  return model;
}

const Vector3f kMean(60, 20, 10);
// The values are given row by row, so the columns are (6, 0, 8), (0, 2, 0) and (-4, 0, 3). The
// model sorts by spread and therefore holds the third column second.
const Eigen::Matrix3f kAxes = (Eigen::Matrix3f() << 6, 0, -4, 0, 2, 0, 8, 0, 3).finished();  // 10, 2 and 5 long

// Turns the axes by an angle in radians around the third coordinate. Lengths and right angles stay
// as they are.
Eigen::Matrix3f Tilted(float angle) {
  const float c = std::cos(angle), s = std::sin(angle);
  return (Eigen::Matrix3f() << c, -s, 0, s, c, 0, 0, 0, 1).finished() * kAxes;
}

TEST(DependentGaussianModel, FindsMeanAxesAndSpreads) {
  const Model model = Spread(kMean, kAxes);
  EXPECT_EQ(model.count(), 6);
  EXPECT_LT((model.mean() - kMean).norm(), kTolerance);
  // An eigenvector may come out with either sign, hence the absolute value. The expected axes are
  // the first and third columns of kAxes divided by their lengths.
  EXPECT_NEAR(std::abs(model.axes().col(0).dot(Vector3f(0.6f, 0, 0.8f))), 1, kTolerance);
  EXPECT_NEAR(std::abs(model.axes().col(1).dot(Vector3f(-0.8f, 0, 0.6f))), 1, kTolerance);

  Vector3f distances;
  // The offset (6, 4, 8) is the 10 long axis once and the 2 long one twice. The latter is the
  // narrowest, so its distance of 2 comes last.
  ASSERT_EQ(model.Project(kMean + Vector3f(6, 4, 8), distances), Model::SUCCESS);
  EXPECT_LT((distances.cwiseAbs() - Vector3f(1, 0, 2)).norm(), kTolerance);

  EXPECT_NEAR(model.PeakProbability(), 0.063494f, 1e-6f);
  EXPECT_NEAR(model.ComputeProbability(kMean), model.PeakProbability(), 1e-6f);
  // The distances 1, 0 and 2 have squares that add up to 5, and half of that is the exponent.
  EXPECT_NEAR(model.ComputeProbability(kMean + Vector3f(6, 4, 8)), 0.063494f * std::exp(-2.5f), 1e-6f);
}

TEST(DependentGaussianModel, CarriesColoursOverToItsTarget) {
  const Vector3f target_mean(80, 5, 0);
  // Doubling keeps the order of the spreads, so each axis is paired with its own tilted twin. At
  // 1.2 radians each twin is still less than a right angle away from its original, which the check
  // for mirroring relies on.
  const Eigen::Matrix3f target_axes = 2 * Tilted(1.2f);
  const Model target = Spread(target_mean, target_axes);
  Model model = Spread(kMean, kAxes);
  Vector3f transformed;
  EXPECT_EQ(model.TransformToTarget(kMean, transformed), Model::NO_TARGET);

  ASSERT_EQ(model.SetTarget(target, false), Model::SUCCESS);
  for (int axis = 0; axis < 3; ++axis) {
    // A point one spread out along an axis must land one spread out along the target's matching
    // axis.
    ASSERT_EQ(model.TransformToTarget(kMean + kAxes.col(axis), transformed), Model::SUCCESS);
    const Vector3f offset = transformed - target_mean;
    const Vector3f expected = target_axes.col(axis);
    EXPECT_NEAR(std::abs(offset.dot(expected)), expected.squaredNorm(), 0.01f);
    EXPECT_GT(offset.dot(kAxes.col(axis)), 0) << "mirrored";
  }

  // Now the widest axis alone follows the target; an offset along another one is added to the
  // target's mean unchanged.
  ASSERT_EQ(model.SetTarget(target, true), Model::SUCCESS);
  ASSERT_EQ(model.TransformToTarget(kMean + kAxes.col(0), transformed), Model::SUCCESS);
  EXPECT_LT((transformed - target_mean - target_axes.col(0)).norm(), 0.01f);
  ASSERT_EQ(model.TransformToTarget(kMean + kAxes.col(1), transformed), Model::SUCCESS);
  EXPECT_LT((transformed - target_mean - kAxes.col(1)).norm(), 0.01f);

  // With its own distribution as the target, the scales are 1 and the matrix becomes the identity,
  // so any point must come back where it was.
  const Model copy = model;
  ASSERT_EQ(model.SetTarget(copy, false), Model::SUCCESS);
  ASSERT_EQ(model.TransformToTarget(Vector3f(1, 2, 3), transformed), Model::SUCCESS);
  EXPECT_LT((transformed - Vector3f(1, 2, 3)).norm(), 0.001f);
}

TEST(DependentGaussianModel, SurvivesBeingStored) {
  const Model model = Spread(kMean, kAxes);
  Model::Data data, again;
  ASSERT_EQ(model.WriteToProto(&data), Model::SUCCESS);
  Model loaded;
  ASSERT_EQ(loaded.LoadFromProto(data), Model::SUCCESS);
  ASSERT_EQ(loaded.WriteToProto(&again), Model::SUCCESS);
  // Exact comparisons are in order here: the floats are stored as they are, and the normalizer is
  // computed again from the same dimension.
  EXPECT_EQ(again.SerializeAsString(), data.SerializeAsString());
  EXPECT_EQ(loaded.axes(), model.axes());
  EXPECT_EQ(loaded.ComputeProbability(Vector3f(50, 20, 5)), model.ComputeProbability(Vector3f(50, 20, 5)));
}

TEST(DependentGaussianModel, RefusesDataThatDoNotFit) {
  Model::Data good;
  Spread(kMean, kAxes).WriteToProto(&good);
  const struct {
    const char* name;
    void (*spoil)(Model::Data* data);
    int result;
  } cases[] = {
      {"no samples", [](Model::Data* data) { data->set_num_samples(0); }, Model::NO_POINTS},
      {"fewer than none", [](Model::Data* data) { data->set_num_samples(-1); }, Model::INVALID},
      {"a short matrix", [](Model::Data* data) { data->mutable_transform()->RemoveLast(); }, Model::SIZE_MISMATCH},
      {"a long mean", [](Model::Data* data) { data->add_mean(1); }, Model::SIZE_MISMATCH},
      {"a short scale", [](Model::Data* data) { data->mutable_scale()->RemoveLast(); }, Model::SIZE_MISMATCH},
      {"nothing but samples",
       [](Model::Data* data) {
         // One sample gets past the checks of the count, so it is the dimension of 0 that is
         // refused.
         data->Clear();
         data->set_num_samples(1);
       },
       Model::SIZE_MISMATCH},
  };
  for (const auto& [name, spoil, result] : cases) {
    // A fresh copy for each case, so that the damage does not add up.
    Model::Data data = good;
    spoil(&data);
    // The model is already complete, so a refusal must leave its six points in place.
    Model model = Spread(kMean, kAxes);
    EXPECT_EQ(model.LoadFromProto(data), result) << name;
    EXPECT_EQ(model.count(), 6) << name;
  }
}

TEST(DependentGaussianModel, TellsWhatItLacks) {
  Model model;
  Model::Data data;
  Vector3f result;
  EXPECT_EQ(model.Finalize(), Model::NO_POINTS);
  // An empty point must not settle the dimension at 0; the next call depends on that.
  EXPECT_EQ(model.AddPoint(VectorXf()), Model::INVALID);
  EXPECT_EQ(model.AddPoint(kMean), Model::SUCCESS);
  // The refused point is not counted, which leaves two points at the first attempt to finish.
  EXPECT_EQ(model.AddPoint(Vector2f(1, 2)), Model::SIZE_MISMATCH);
  EXPECT_EQ(model.AddPoint(kMean), Model::SUCCESS);
  EXPECT_EQ(model.Finalize(), Model::SIZE_MISMATCH) << "two points";
  EXPECT_EQ(model.WriteToProto(&data), Model::NOT_READY);
  EXPECT_EQ(model.Project(kMean, result), Model::NOT_READY);
  EXPECT_EQ(model.TransformToTarget(kMean, result), Model::NOT_READY);
  // Both models have three dimensions by now, so the missing Finalize is what gets reported.
  EXPECT_EQ(model.SetTarget(Spread(kMean, kAxes), false), Model::NOT_READY);
  EXPECT_EQ(model.ComputeProbability(kMean), -1);
  EXPECT_EQ(model.PeakProbability(), -1);

  // The failed Finalize has not closed the model. Three equal points have no spread at all, yet
  // their number is enough.
  EXPECT_EQ(model.AddPoint(kMean), Model::SUCCESS);
  EXPECT_EQ(model.Finalize(), Model::SUCCESS) << "three points";
  EXPECT_EQ(model.AddPoint(kMean), Model::ALREADY_READY);
  EXPECT_EQ(model.Finalize(), Model::ALREADY_READY);
  EXPECT_EQ(model.Project(Vector2f(1, 2), result), Model::SIZE_MISMATCH);
  EXPECT_EQ(model.SetTarget(Model(), false), Model::SIZE_MISMATCH);
  EXPECT_EQ(model.CopyFrom(Model()), Model::NOT_READY);
  EXPECT_EQ(model.CopyFrom(model), Model::SUCCESS);
  EXPECT_EQ(model.count(), 3);
}

}  // namespace
}  // namespace brisel_editing_auto_enhance_halide
