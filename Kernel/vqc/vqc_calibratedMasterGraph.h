#pragma once

#include "egp_SpatialGraph.h"

egp_SpatialGraph vqc_calibratedMasterGraph(); // the landmarks of an average face, in space
