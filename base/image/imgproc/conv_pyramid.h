#pragma once

#include <cstdint>
#include <vector>

#include "base/image/imgproc/matrix_mn.h"
#include "base/thread/bands.h"

namespace brisel_mobile_tamm::base::image::imgproc {

// Kernels of odd lengths: before halving and after doubling, both of one length, and on each level.
struct ConvPyrParams {
  std::vector<float> h1, h2, g;
};

// Fitted so that the pyramid puts gradients together again: it solves a Poisson equation, but for a constant.
struct ConvPyrParamsGradInt : ConvPyrParams {
  ConvPyrParamsGradInt();
};

// How often an image of that size is halved until 2^cutoff pixels are left, but at least 1.
int32_t PyramidLevelCount(int32_t size, int32_t cutoff);

// A convolution as large as the image, approximated by small ones on ever smaller images.
class ConvPyrDefaultImpl {
 public:
  ConvPyrDefaultImpl(const ConvPyrParams& params, int32_t cutoff, const thread::Parallel& parallel);

  // Around the output's size the input has the same number of rows and columns on every side, all of them 0 and at
  // least as many as a kernel reaches. False, with a log line, if it has not or memory is lacking.
  bool Convolve(const MatrixMN& input, MatrixMN* output) const;

 private:
  bool BuildLevels(const MatrixMN& input, int32_t count, std::vector<MatrixMN>* levels) const;
  bool ForwardStep(const MatrixMN& level, MatrixMN* next) const;
  bool Collapse(std::vector<MatrixMN>* levels, MatrixMN* output) const;

  const ConvPyrParams& params_;
  const int32_t cutoff_;
  const int32_t padding_;  // how far a kernel reaches
  const int32_t frame_;
  const thread::Parallel parallel_;
};

}  // namespace brisel_mobile_tamm::base::image::imgproc
