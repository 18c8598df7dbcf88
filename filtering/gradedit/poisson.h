#pragma once

#include "filtering/gradedit/float_image.h"

namespace brisel_mobile_tamm::filtering::gradedit {

// The image whose second differences are the given ones, but for a constant: the solution of a Poisson equation. It is
// approximated by a pyramid of small convolutions in place of one as large as the image.
FloatImage SolvePoisson(const FloatImage& negative_divergence, base::thread::WorkerThreadPool* pool);

}  // namespace brisel_mobile_tamm::filtering::gradedit
