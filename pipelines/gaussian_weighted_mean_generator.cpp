#include "pipelines/definition.h"

// The mean of an image's values, of which those around a point count most: by a Gaussian bell, whose deviation is a
// quarter of the image's width and height.
class GaussianWeightedMean : public Generator<GaussianWeightedMean> {
 public:
  Input<Buffer<uint8_t>> input{"input", 3};
  Input<float> mean_x{"mean_x"};
  Input<float> mean_y{"mean_y"};
  Output<Buffer<float>> result{"result", 1};

  void generate() {
    const auto squared_deviations = [](const Expr& at, const Expr& mean, const Expr& size) {
      const Expr variance = size * (size * 0.25f) * 0.25f;
      return (at - mean) * (at - mean) / variance;
    };
    Func weight("sample_zero_mean_gaussian_2d");
    const Expr distance = squared_deviations(cast<float>(y), mean_y, cast<float>(input.height())) +
                          squared_deviations(cast<float>(x), mean_x, cast<float>(input.width()));
    weight(x, y) = Internal::halide_exp(distance * -0.5f);

    // One by one, in this order, so that the sums are always the same.
    Func total_weight("total_weight"), weighted_sum("weighted_sum"), sum_of_means("sum_of_means");
    const RDom pixel(0, input.width(), 0, input.height()), channel(0, input.channels());
    total_weight() += weight(pixel.x, pixel.y);
    weighted_sum(c) += weight(pixel.x, pixel.y) * input(pixel.x, pixel.y, c);
    sum_of_means() += weighted_sum(channel) / select(total_weight() == 0.0f, 1.0f, total_weight());

    const Var w("w");
    result(w) = sum_of_means() / input.channels();

    Func(result).bound(w, 0, 1);
    weight.compute_root().vectorize(x, 8, TailStrategy::GuardWithIf).parallel(y);
    for (Func sum : {total_weight, weighted_sum, sum_of_means}) sum.compute_root();
  }
};
HALIDE_REGISTER_GENERATOR(GaussianWeightedMean, gaussian_weighted_mean)
