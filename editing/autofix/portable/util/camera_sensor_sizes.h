#pragma once

namespace brisel_editing_autofix {

struct CameraSensorSize {
  const char* make;
  const char* model;
  double width_mm, height_mm;
};

// In lower case, sorted by model. The last row has no make.
extern const CameraSensorSize kCameraSensorSizeTable[];

}  // namespace brisel_editing_autofix
