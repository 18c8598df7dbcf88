#pragma once

#include "ert_Types.h"

// Random numbers whose sequence is the same everywhere. The generator has no state: each result is the next seed.
int32 ebs_random( int32 seedA );      // 1 to 2147483646
double ebs_randomDouble( double xA ); // above 0 and up to 1, as the seed
