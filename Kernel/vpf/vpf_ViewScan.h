#pragma once

#include "vde_DetInfo.h"
#include "vpf_SatScanner.h"

#include <vector>

// A view of a head that a scan looks for.
struct vpf_View
{
    const vpf_Feature* feature;
    vde_DetInfo info; // what its detections have in common
    float weight = 1; // of the activity that they tell
};
// A cheaper feature that tells where to look closely: around the places, every stride pixels, where its activity is
// higher than that. Without one, or with a stride below 2, it is everywhere.
struct vpf_PreScan
{
    const vpf_Feature* feature = nullptr;
    int32 stride = 1;
    float activity = 0;
};

// Looks for views at the scanner's scale. Activities from 0 on are detections; one above that of bestA replaces it,
// whatever it is.
void vpf_scanViews( const vpf_SatScanner& scannerA, const vpf_PreScan& preScanA, const std::vector<vpf_View>& viewsA,
                    float minVarA, vde_DetInfoArr& hitsA, vde_DetInfo& bestA );

// Replaces the roll of the detections by what an estimator says, if it finds one. rollRangeA is the range of one
// feature.
void vpf_refineRolls( const vpf_SatScanner& scannerA, const vpf_RollEstimator& estimatorA, float rollRangeA,
                      vde_DetInfoArr& hitsA );
