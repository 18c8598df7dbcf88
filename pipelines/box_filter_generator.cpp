#include "pipelines/box_filter_definition.h"

using BoxFilterForColor = BoxFilter<3>;
HALIDE_REGISTER_GENERATOR(BoxFilterForColor, box_filter)
