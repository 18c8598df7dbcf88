#pragma once

#include "vde_DetInfo.h"
#include "vpf_SatScanner.h"

class egp_SpatialGraph;

// What a scan looks for: a classifier and, if places are to be looked at only where it is worth it, a cheaper one that
// tells so, every stride pixels.
struct vpf_View
{
    const vpf_Feature* main;
    const vpf_Feature* pre = nullptr;
    int32 preStride = 1;
    float preActivity = 0;
    vde_DetInfo info; // what its detections have in common
    float weight = 1; // of the activity that they tell
};

// Looks for it everywhere at the scanner's scale. Activities from 0 on are detections; one above that of bestA replaces
// it, whatever it is.
void vpf_scanView( const vpf_SatScanner& scannerA, const vpf_View& viewA, float minVarA, vde_DetInfoArr& hitsA,
                   vde_DetInfo& bestA );

// Replaces the roll of the detections by what an estimator says, if it finds one. rollRangeA is the range of one
// feature.
void vpf_refineRolls( const vpf_SatScanner& scannerA, const vpf_RollEstimator& estimatorA, float rollRangeA,
                      vde_DetInfoArr& hitsA );
