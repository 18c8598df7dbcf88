#pragma once

#include "ebs_ObjectRef.h"
#include "vpf_Feature.h"

#include <vector>

class egp_SpatialGraph;

// Features that know a pattern at k * 90 / n degrees of roll, k from 0 to n - 1, cover the whole circle when they are
// turned by quarters.
struct vpf_RollSector
{
    float angle;   // -180 to below 180 degrees
    int32 index;   // of the feature
    int32 quarter; // how often it is turned to the right: -2 to 1
};

// Those that cover a range of angles, in rising order. It may go beyond 180 degrees.
std::vector<vpf_RollSector> vpf_rollSectors( int32 countA, float startA, float widthA );

// The feature turned to the right by quarters, which may be negative; not turned, it is the same object.
using vpf_FeaturePtr = ert_TmplPtr<vpf_Feature>;
vpf_FeaturePtr vpf_turned( const ebs_ObjectPtr& featureA, int32 quartersA );

// Makes such features know the mirrored pattern: mirrored, the one at angle a knows it at -a, and turned by a quarter
// at 90 - a. mirrorA( ref, isTurned ) does that with each.
template<class Features, class Mirror>
void vpf_mirrorSectors( Features& featuresA, const Mirror& mirrorA )
{
    const int32 count = featuresA.size();
    for( int32 i = 0; i < count; ++i )
        mirrorA( featuresA[i], i > 0 );
    for( int32 i = 1; i < count - i; ++i )
        std::swap( featuresA[i], featuresA[count - i] );
}

// The landmarks of a mirrored patch: left and right eye exchange their ids.
void vpf_mirrorGraph( egp_SpatialGraph& graphA, int32 patchWidthA );

// The feature, or the first one of a collection; none when there is none.
const vpf_Feature* vpf_firstFeature( const ebs_ObjectRef& refA );
const vpf_Feature& vpf_mainFeature( const ebs_ObjectRef& refA, const char* functionA ); // fails when there is none
