#include "pipelines/box_filter_definition.h"

using BoxFilterForGrayscale = BoxFilter<1>;
HALIDE_REGISTER_GENERATOR(BoxFilterForGrayscale, box_filter_grayscale)
