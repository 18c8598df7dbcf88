#pragma once

#include "egp_testing.h"
#include "eim_ByteImage.h"
#include "ets_Float2DAlt.h"
#include "vde_Mirror.h"
#include "vde_Pose.h"

// What tests of landmark detectors share: four landmarks, and a picture in which they lie a little aside of where the
// model expects them.
namespace vde_testing
{

inline const egp_SpatialGraph& model()
{
    static const egp_SpatialGraph model =
        egp_testing::graphAt( { { 0, 0, 0 }, { 80, 0, 0 }, { 10, 80, 0 }, { 70, 80, 0 } } );
    return model;
}
inline const egp_SpatialGraph& truth()
{
    static const egp_SpatialGraph truth =
        egp_testing::graphAt( { { 60, 60, 0 }, { 144, 58, 0 }, { 75, 144, 0 }, { 126, 143, 0 } } );
    return truth;
}
inline egp_SpatialGraph rough()
{
    egp_SpatialGraph rough = model();
    rough.translate( { 62, 61, 0 } );
    return rough;
}
inline double error( const egp_SpatialGraph& graphA, const egp_SpatialGraph& truthA = truth() ) // of the worst one
{
    double largest = 0;
    for( int32 i = 0; i < truthA.nodeCount(); ++i )
        largest =
            std::max( largest, ets_float3DVecDiff( graphA.node( i ).position, truthA.node( i ).position ).norm() );
    return largest;
}

// Each landmark is the middle of a square of that size; greyA( dx, dy ) tells its pixels.
template<class Grey>
eim_ByteImage picture( int32 sizeA, const Grey& greyA )
{
    eim_ByteImage image( 220, 210 );
    image.fill( 100 );
    for( int32 i = 0; i < truth().nodeCount(); ++i )
    {
        const auto x = int32( truth().node( i ).position.x ), y = int32( truth().node( i ).position.y );
        for( int32 dy = -sizeA / 2; dy < sizeA / 2; ++dy )
            for( int32 dx = -sizeA / 2; dx < sizeA / 2; ++dx )
                image.row( y + dy )[x + dx] = greyA( dx, dy );
    }
    return image;
}

// Finds the landmarks of such a picture at every roll, and at its borders, and survives pictures of any size.
template<class Detector>
void expectLandmarks( const Detector& detectorA, const eim_ByteImage& pictureA, double errorA )
{
    for( int32 degrees = 0; degrees < 360; degrees += 30 )
    {
        ets_Float2DAlt turn;
        turn.setRotation( degrees * 3.14159265358979 / 180, { 105, 105 } );
        turn.vec += { 60, 60 };
        eim_ByteImage image;
        image.warp( pictureA, turn, 330, 330 );
        egp_SpatialGraph graph = rough(), turned = truth();
        graph.map( turn );
        turned.map( turn );
        EXPECT_GT( detectorA.process( image, graph, graph ), 0 ) << degrees;
        EXPECT_LT( error( graph, turned ), errorA ) << degrees;
    }

    const ets_IntRect middle( 46, 44, 158, 158 );
    eim_ByteImage image;
    image.copy( pictureA, middle );
    egp_SpatialGraph graph = rough();
    graph.translate( { -46, -44, 0 } );
    EXPECT_GT( detectorA.process( image, graph, graph ), 0 );
    graph.translate( { 46, 44, 0 } );
    EXPECT_LT( error( graph ), errorA ) << "at the border";

    for( const int32 width : { 0, 1, 2, 40 } )
        for( const int32 height : { 0, 1, 2, 40 } )
        {
            image.size( width, height );
            image.fill( 100 );
            detectorA.process( image, rough(), graph );
            EXPECT_EQ( graph.nodeCount(), truth().nodeCount() );
        }
}

// Tells how the face in such a picture is rolled, also one whose left and right have changed places.
template<class Detector>
void expectRolls( const Detector& detectorA, const eim_ByteImage& pictureA )
{
    for( const int32 degrees : { 0, 30, -30, 160 } )
    {
        ets_Float2DAlt turn;
        turn.setRotation( degrees * 3.14159265358979 / 180, { 105, 105 } );
        eim_ByteImage image;
        image.warp( pictureA, turn, 220, 210 );
        egp_SpatialGraph graph = rough();
        graph.map( turn );
        for( const char* const side : { "seen", "mirrored" } )
        {
            detectorA.process( image, graph, graph );
            EXPECT_NEAR( vde_poseVec( graph.principalMat, 0 ).z, degrees, 3 ) << side;
            vde_mirrorNodeIds( graph, ebs_testing::arrOf<ebs_IntArr>( { 0, 1, 2, 3 } ) );
        }
    }
}

} // namespace vde_testing
