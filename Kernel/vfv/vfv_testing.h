#pragma once

#include "ebs_testLibrary.h"
#include "eim_ImageTrafo.h"
#include "ets_ScalarMap.h"
#include "ets_VectorMap.h"
#include "vde_Pose.h"
#include "vfr_faceTesting.h"
#include "vfv_CueModel.h"
#include "vfv_lib.h"

// Maps for tests; exb_initLib() starts their library.

// Makes a vector longer by a 1, and counts its clones.
class exb_Longer : public ets_VectorMap
{
    K_OBJECT( exb_Longer, ets_VectorMap )
    void fields( ebs_Fields& ) override {}
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override
    {
        outVecA = inVecA;
        outVecA.append( 1 );
    }

    struct Counter
    {
        Counter() = default;
        Counter( const Counter& ) = default;
        Counter& operator=( const Counter& )
        {
            ++clones;
            return *this;
        }
    } counter;
    static inline int32 clones = 0;
};

// The length of a vector.
class exb_Length : public ets_ScalarMap
{
    K_OBJECT( exb_Length, ets_ScalarMap )
    void fields( ebs_Fields& ) override {}
    float map( const ets_FloatVec& inVecA ) const override { return float( inVecA.size() ); }
};

// The width of an image.
class exb_Width : public eim_ImageVecMap
{
    K_OBJECT( exb_Width, eim_ImageVecMap )
    void fields( ebs_Fields& ) override {}
    using eim_ImageVecMap::map;
    void map( const eim_Image& imageA, ets_FloatVec& vecA ) const override
    {
        vecA = ebs_testing::arrOf<ets_FloatVec>( { float( imageA.width() ) } );
    }
};

#define EXB_CLASSES( K_CLASS )                                                                                         \
    K_CLASS( 1, exb_Longer, ets_VectorMap )                                                                            \
    K_CLASS( 2, exb_Length, ets_ScalarMap )                                                                            \
    K_CLASS( 3, exb_Width, eim_ImageVecMap )
K_TEST_LIBRARY( exb, 6, EXB_CLASSES )

inline void exb_initLib()
{
    vfv_initLib();
    exb_registerLib();
}

// What tests of cue models share.
namespace vfv_testing
{

using namespace ebs_testing;
using vfr_testing::Values;

// A head in space, with the nose towards the camera.
inline egp_SpatialGraph head()
{
    return egp_testing::graphAt( { { -25, -20, 0 }, { 25, -20, 0 }, { 0, 5, -25 }, { -15, 25, -8 }, { 15, 25, -8 } } );
}

// Its landmarks in a picture of 200 x 200 pixels, whose centre is that of the head.
inline egp_SpatialGraph landmarks( float scaleA, float panA = 0, float rollA = 0 )
{
    egp_SpatialGraph graph = head();
    graph.translate( graph.centroid() *= -1 );
    graph.transform( { { 100, 100, 0 }, ets_float3DMatScale( vde_poseMat( { 0, panA, rollA }, 1 ), scaleA ) } );
    for( int32 i = 0; i < graph.nodeCount(); ++i )
        graph.node( i ).position.z = 0;
    return graph;
}

// The picture of such a face from the front. Its left side mirrors the right one.
inline eim_ByteImage face( float scaleA )
{
    const auto grey = [=]( int32 xA, int32 yA )
    {
        const double u = std::abs( xA - 99.5 ) / scaleA, v = ( yA - 99.5 ) / scaleA;
        return 128 + 50 * std::sin( 0.3 * u + 0.1 * v ) + 40 * std::cos( 0.5 * v - 0.15 * u );
    };
    return eim_testing::picture( 200, 200, grey );
}

// A cue info at a cheek. What is added may tell fields again that follow.
inline std::string cueInfo( const std::string& fieldsA = "k=0.6 factor=0.7 sigma=2.5 radius=4 levels=2 spin=4",
                            const std::string& surfaceA = "(0,0,-1)" )
{
    return "vfv_CueInfo 1.03 pos=(14,8,-5) surface=" + surfaceA + " " + fieldsA + "\n";
}

inline std::string cueModel( const std::string& cueInfosA = cueInfo() )
{
    return "vfv_CueInfoList 1.00 list = ebs_ObjectList " + cueInfosA + " end_of_list ";
}

// The part of a vector that stands at that place among so many equal ones.
inline Values part( const Values& vecA, int32 indexA, int32 countA )
{
    const auto size = std::ptrdiff_t( vecA.size() ) / countA;
    return Values( vecA.begin() + indexA * size, vecA.begin() + ( indexA + 1 ) * size );
}
inline double norm( const Values& vecA )
{
    double sum = 0;
    for( const float value : vecA )
        sum += value * value;
    return std::sqrt( sum );
}

} // namespace vfv_testing
