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

// A picture of 96 x 96 pixels that looks different around each landmark, also as in a mirror.
inline eim_ByteImage drawnFace( bool isMirroredA = false )
{
    constexpr int32 side = 96;
    const auto grey = [=]( int32 xA, int32 yA )
    {
        const double column = isMirroredA ? side - xA : xA;
        return 128 + 60 * std::sin( column * 0.7 + yA * 0.3 ) + 50 * std::cos( column * column * 0.01 - yA * 0.9 );
    };
    return eim_testing::picture( side, side, grey );
}
inline egp_SpatialGraph mirroredFace( egp_SpatialGraph graphA )
{
    for( int32 i = 0; i < graphA.nodeCount(); ++i )
        graphA.node( i ).position.x = 96 - graphA.node( i ).position.x;
    return graphA;
}

// The same creator with a bank of wavelets that are told one by one.
inline std::string withListedWavelets( std::string creatorA )
{
    const size_t begin = creatorA.find( "levels =" );
    return creatorA.replace( begin, creatorA.find( " ref graph =" ) - begin,
                             "k arr = ets_Float2DVecArr size = 1 ( ( 1, 0 ) ) sigma arr = ebs_FloatArr size = 1 ( 4 ) "
                             "precision arr = ebs_FloatArr size = 1 ( 2 )" );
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
