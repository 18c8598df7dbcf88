#pragma once

#include "brisel/editing/signals/linear_noise_profile.pb.h"
#include "pipelines/runtime/buffer.h"

namespace brisel_editing_autofix {

// Measures the noise of an 8-bit RGB image: around each point of a grid of about `samples` points, what a locally
// linear colour can't explain is noise. Neighbours within a square of side `window` count less the further they are and
// the more their colour differs, by the two sigmas.
// False for images that are too small for the grid or have not exactly three channels, and for impossible arguments.
bool ComputeLinearNoiseProfile(const buffer_t& image, int window, int samples, float sigma_spatial, float sigma_range,
                               brisel_editing_signals::LinearNoiseProfile* profile);
bool ComputeLinearNoiseProfileWithDefaults(const buffer_t& image, brisel_editing_signals::LinearNoiseProfile* profile);

}  // namespace brisel_editing_autofix
