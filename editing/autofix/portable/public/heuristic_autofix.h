#pragma once

#include <string>
#include <utility>
#include <vector>

#include "brisel/editing/auto_enhance/auto_enhance_signals.pb.h"
#include "brisel/editing/autofix/public/autofix.pb.h"
#include "brisel/editing/autofix/public/heuristic_autofix.pb.h"
#include "editing/autofix/portable/util/histogram_util.h"
#include "editing/autofix/portable/util/multivariate_gaussian.h"
#include "pipelines/runtime/buffer.h"

namespace brisel_editing_autofix {

// Tells from what an image shows, how it was taken and how noisy it is how strongly each global adjustment should act.
class HeuristicAutofix {
 public:
  // Takes over the descriptions of the contents that it is to tell apart. Called once; after a failure the object is of
  // no use.
  bool Initialize(const ImageContentDescriptionSet& set);

  // Of an 8-bit RGB image, with the faces, the metadata and the level of the signals. After a failure `out` may be
  // partly written. Any thread may call it.
  bool ComputeProtoFromImageWithSignals(const buffer_t* image,
                                        const brisel_editing_auto_enhance::AutoEnhanceSignals& signals,
                                        AutofixParameters* out) const;

 private:
  void ScoreContents(const HistogramSet& histograms, ImageClassification* image) const;

  std::vector<std::pair<MultivariateGaussian, std::string>> models_;
};

// Keeps the parameters within what an image bears: by the camera, the noise, and whether it shows people.
void ApplyParameterLimits(const ImageClassification& image, int level, AutofixParameters* parameters);

}  // namespace brisel_editing_autofix
