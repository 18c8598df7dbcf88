#pragma once

#include "egp_testing.h"
#include "eim_testing.h"

// What tests of patches that are cut out of faces share.
namespace vlf_testing
{

// Eyes, nose and the corners of the mouth.
inline egp_SpatialGraph face( double angleA = 0, float scaleA = 1, const ets_Float3DVec& placeA = {} )
{
    egp_SpatialGraph graph =
        egp_testing::graphAt( { { 0, 0, 0 }, { 40, 0, 0 }, { 20, 22, 15 }, { 6, 44, 2 }, { 34, 44, 2 } } );
    graph.rotateZ( angleA, {}, graph );
    graph.scale( scaleA, {}, graph );
    graph.translate( placeA );
    graph.principalMat = ets_Float3DMat::identity();
    return graph;
}

inline eim_ByteImage picture()
{
    const auto grey = []( int32 xA, int32 yA )
    { return 128 + 60 * std::sin( xA / 25.0 ) + 50 * std::cos( yA / 20.0 ); };
    return eim_testing::picture( 300, 280, grey );
}

inline std::string trafo( const char* settingsA )
{
    return "vlf_PatchImageTrafo 1.04 ref graph = ebs_ObjectRef to " + ebs_testing::written( face() ) + settingsA +
           " ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 1 value = 20 offset = ( 0, 2 )";
}

} // namespace vlf_testing
