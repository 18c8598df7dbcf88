#include "vtp_lib.h"
#include "vtp_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using ets_testing::expectNear;
using testing::HasSubstr;
using vtp_testing::headFit;
using vtp_testing::posed;
using vtp_TopologyFitTest = Library<vtp_initLib>;

// How far the worst landmark is off, if all depths may change alike.
static double worst( const egp_SpatialGraph& graphA, const egp_SpatialGraph& truthA )
{
    const float depth = truthA.node( 0 ).position.z - graphA.node( 0 ).position.z;
    double worst = 0;
    for( int32 i = 0; i < graphA.nodeCount(); ++i )
    {
        const ets_Float3DVec offset = ets_float3DVecDiff( graphA.node( i ).position, truthA.node( i ).position );
        worst = std::max( worst, ets_float3DVecSum( offset, { 0, 0, depth } ).norm() );
    }
    return worst;
}

TEST_F( vtp_TopologyFitTest, FindsThePoseAndTheDepths )
{
    vtp_TopologyFit fit = headFit();
    for( const ets_Float3DVec& pose :
         { ets_Float3DVec(), { 20, 0, 0 }, { 0, 40, 0 }, { 0, 0, 170 }, { -15, -60, 30 }, { 0, 88, -50 } } )
    {
        const egp_SpatialGraph truth = posed( pose );
        ets_Float3DMat mat;
        fit.process( truth, mat );
        expectNear( vde_poseVec( mat, 1 ), pose, 1 );
        EXPECT_NEAR( mat.det(), 1, 1e-4 );

        vtp_Detection detection;
        detection.setFromGraph( vtp_testing::topology().ids, truth, 1 );
        egp_SpatialGraph graph;
        EXPECT_LT( fit.estimate( detection, mat, graph ), 0.1 );
        EXPECT_LT( worst( graph, truth ), 0.1 );
        EXPECT_NEAR( std::cbrt( mat.det() ), 30, 0.1 );
        fit.isIsotropic = true; // which flattens the head
        EXPECT_LT( fit.estimate( detection, mat, graph ), 1e4 );
        graph.map( ets_Float2DAlt().setIdentity() );
        egp_SpatialGraph flat = truth;
        flat.map( ets_Float2DAlt().setIdentity() );
        EXPECT_LT( worst( graph, flat ), 0.1 );
        fit.isIsotropic = false;
    }
}

TEST_F( vtp_TopologyFitTest, PlacesWhatWasNotMeasuredAndTrustsTheCertain )
{
    const egp_SpatialGraph truth = posed( { 5, 25, 10 } );
    vtp_Detection detection;
    detection.setFromGraph( vtp_testing::topology().ids, truth, 1 );
    for( const int32 hidden : { 0, 2, 304, 12 } )
        detection.remove( hidden );
    ets_Float3DMat mat;
    egp_SpatialGraph graph;
    EXPECT_LT( headFit().estimate( detection, mat, graph ), 0.1 );
    EXPECT_LT( worst( graph, truth ), 0.2 );

    // The corner of the mouth is sure in x and unsure in y.
    const int32 corner = truth.nodeIndex( 13 );
    const ets_Float3DVec place = truth.node( corner ).position;
    detection.remove( 13 );
    detection.addCovariance( corner, place.x + 9, place.y + 9, 0.01f, 0, 1000 );
    EXPECT_GT( headFit().estimate( detection, mat, graph ), 1 );
    EXPECT_NEAR( graph.node( corner ).position.x, place.x + 9, 0.5 );
    EXPECT_NEAR( graph.node( corner ).position.y, place.y, 4 );
}

TEST_F( vtp_TopologyFitTest, TellsThatThereIsNoFit )
{
    const vtp_Topology topology = vtp_testing::topology();
    vtp_Detection none, one, strange;
    none.init( topology.ids );
    one.setFromGraph( topology.ids, posed( {} ), 1 );
    strange = one;
    strange.add( 3, NAN, 1, 1, 0, 1 );
    vtp_TopologyFit fit = headFit();
    ets_Float3DMat mat;
    egp_SpatialGraph graph;
    for( const vtp_Detection* const detection : { &none, &strange } )
        EXPECT_GT( fit.estimate( *detection, mat, graph ), 1e30 );
    for( const float roll : { 0, 5, 10, 15, 20, 25, 30 } )
    {
        vtp_Detection eyes;
        eyes.init( topology.ids );
        for( int32 i = 0; i < 2; ++i )
        {
            const ets_Float3DVec place = posed( { 0, 0, roll } ).node( i ).position;
            eyes.add( i, place.x, place.y, 1, 0, 1 );
        }
        EXPECT_GT( fit.estimate( eyes, mat, graph ), 1e30 ) << "two landmarks tell no pose";
    }
    fit.rigidIterations = 0;
    EXPECT_GT( fit.estimate( one, mat, graph ), 1e30 );
    EXPECT_EQ( mat.det(), 0 );
    EXPECT_EQ( graph.nodeCount(), 0 );

    ets_FloatVec positions;
    EXPECT_LT( vtp_TopologyFit::fit( topology, none, positions ), 1e-5 ); // the head as it is
    none.init( arrOf<ebs_IntArr>( { 1, 0 } ) );
    EXPECT_THAT( raised( [&] { fit.estimate( none, mat, graph ); } ), HasSubstr( "id arrays do not match" ) );
    EXPECT_THAT( raised( [&] { vtp_TopologyFit::isotropicFit( {}, {}, positions ); } ), HasSubstr( "array is empty" ) );
    EXPECT_THAT( raised( [&] { vtp_TopologyFit().process( graph, mat ); } ), HasSubstr( "invalid topology" ) );
}

TEST_F( vtp_TopologyFitTest, FindsThePoseAnywhereInAPicture )
{
    vtp_TopologyFit fit = headFit();
    fit.defaultStdDev = 5;
    egp_SpatialGraph face = posed( { 10, 30, 150 }, vtp_testing::head(), 10 );
    face.translate( { 8000, 6000, 0 } );
    face.node( 0 ).groupBits = 0;
    egp_SpatialNode& unknown = face.addNode(); // to the topology
    unknown.id = 99;
    unknown.position = { NAN, NAN, 0 };
    ets_Float3DMat mat;
    fit.process( face, mat );
    expectNear( vde_poseVec( mat, 1 ), { 10, 30, 150 }, 0.2 );
}

TEST_F( vtp_TopologyFitTest, PlacesFewLandmarksAlikeAnywhereInAPicture )
{
    for( const ets_Float3DVec& pose : { ets_Float3DVec(), { 10, 20, 0 }, { -10, 30, 15 }, { 5, -40, -20 } } )
    {
        const egp_SpatialGraph face = posed( pose );
        egp_SpatialGraph graphs[2];
        for( const int32 isFar : { 0, 1 } )
        {
            vtp_Detection detection;
            detection.init( vtp_testing::topology().ids );
            for( const int32 id : { 0, 1, 9, 12, 13 } )
            {
                const ets_Float3DVec& place = face.node( face.nodeIndex( id ) ).position;
                const auto whole = [&]( float valueA ) { return float( ebs_round( valueA ) ); };
                detection.add( face.nodeIndex( id ), whole( place.x ) + 9000 * isFar, whole( place.y ) + 7000 * isFar,
                               1, 0, 1 );
            }
            ets_Float3DMat mat;
            EXPECT_LT( headFit().estimate( detection, mat, graphs[isFar] ), 100 );
        }
        graphs[1].translate( { -9000, -7000, 0 } );
        EXPECT_LT( worst( graphs[1], graphs[0] ), 0.02 );
    }
}

TEST_F( vtp_TopologyFitTest, TakesATopologyAtTheSizeOfAFace )
{
    vtp_TopologyFit fit;
    fit.setTopology( vtp_testing::topology(), posed( { 10, -30, 40 } ) );
    EXPECT_NEAR( fit.rigidMat( posed( {} ) ).det(), 1, 0.01 );
}
