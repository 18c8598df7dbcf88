#pragma once

#include "ert_Types.h"

// What similarities to a cluster or a model gain by its size: the larger it is, the less. Those between two limits are
// shifted. Beside them the shift fades, so that 0 and 1 stay.
struct vcv_SizeShift
{
    double of( double sizeA ) const;
    void check( const char* signatureA ) const; // fails unless what is shifted stays within 0 and 1

    int32 clusterSizeCap = 1000; // larger ones count as this one
    float a = 1;                 // the shift for one cue
    float b = 0;                 // by how much it falls when there are ten times as many
    float tMin = 0;              // the limits
    float tMax = 1;
};
