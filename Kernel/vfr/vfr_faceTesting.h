#pragma once

#include "egp_testing.h"
#include "eim_testing.h"
#include "vfr_FeatureVectorCreator.h"
#include "vfr_lib.h"
#include "vfs_testing.h"

// What tests of the features of faces share.
namespace vfr_testing
{

using vfs_testing::isNear;
using vfs_testing::Values;

// Two eyes and a mouth around a centre. Normalised into a picture with that centre, at that eye distance, such a face
// stays where it is.
inline egp_SpatialGraph faceAt( float xA, float yA, float eyeDistanceA )
{
    const float step = eyeDistanceA / 2;
    return egp_testing::graphAt(
        { { xA - step, yA - step, 0 }, { xA + step, yA - step, 0 }, { xA, yA + 2 * step, 0 } } );
}

// What a creator, told by its text, makes of a face.
inline Values features( const std::string& creatorA, const eim_Image& imageA, const egp_SpatialGraph& graphA,
                        float* confidenceA = nullptr )
{
    const ebs_ObjectRef creator = ebs_testing::objectOf( creatorA );
    ets_FloatVec vec;
    const float confidence = creator.object<vfr_FeatureVectorCreator>().process( imageA, graphA, vec );
    if( confidenceA )
        *confidenceA = confidence;
    return Values( vec.begin(), vec.end() );
}

} // namespace vfr_testing
