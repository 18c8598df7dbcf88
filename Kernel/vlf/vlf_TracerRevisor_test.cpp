/*
 * Checks the revisor on a drawn disc and on verdicts that a test puts into the static
 * exc_Tracer::step before it calls process(). revisor() builds one from text with exc_Tracer as
 * its main tracer. face() places the reference graph of that tracer at a chosen pose, size and
 * position, which serves as the input and as the truth to compare with.
 */
#include "vlf_TracerRevisor.h"

#include "eim_IntImage.h"
#include "vde_Pose.h"
#include "vlf_tracerTesting.h"

#include <gmock/gmock.h>

using ebs_testing::raised;
using testing::HasSubstr;

namespace
{

using vlf_TracerRevisorTest = ebs_testing::Library<exc_initTracers>;

vlf_TracerRevisor revisor( const char* settingsA = "" )
{
    vlf_TracerRevisor revisor;
    revisor.fromString( ebs_String( "vlf_TracerRevisor 1.00 { main tracer ref = exc_Tracer %s }", settingsA ) );
    return revisor;
}

// The face of the tracer in a picture.
egp_SpatialGraph face( const ets_Float3DVec& poseA, float sizeA, const ets_Float3DVec& placeA )
{
    egp_SpatialGraph model, face;
    exc_Tracer().getRefGraph( model );
    const ets_Float3DMat pose = vde_poseMat( poseA, 1 );
    // The size goes into the nodes, while principalMat gets the rotation alone.
    face.transform( { placeA, ets_float3DMatScale( pose, sizeA ) }, model );
    face.principalMat = pose;
    return face;
}

} // namespace

TEST_F( vlf_TracerRevisorTest, FollowsAFace )
{
    eim_ByteImage image( 200, 150 );
    std::fill( image.begin(), image.end(), uint8( 0 ) );
    vlf_testing::draw( image, { 103, 74 }, 16, 30 );
    exc_Tracer::step = vlf_testing::findDisc;
    egp_SpatialGraph found;
    // The start is off by (-4, 2), about 4.5 pixels, so a graph that was merely passed through
    // would miss the bound of 1.5 below.
    const egp_SpatialGraph before = face( { 0, 0, 30 }, 2, { 99, 76, 0 } );
    // The confidence of the way point is 2 after one stage.
    EXPECT_FLOAT_EQ( revisor().process( image, before, found ), 0.5f );
    const egp_SpatialGraph truth = face( { 0, 0, 30 }, 2, { 103, 74, 0 } );
    for( int32 i = 0; i < truth.nodeCount(); ++i )
        EXPECT_LT( ets_float3DVecDiff( found.node( i ).position, truth.node( i ).position ).norm(), 1.5 ) << i;
    EXPECT_NEAR( vde_poseVec( found.principalMat, 1 ).z, 30, 0.1 );
}

TEST_F( vlf_TracerRevisorTest, LosesWhatTheMainTracerRejects )
{
    const eim_ByteImage image( 100, 100 );
    const egp_SpatialGraph before = face( {}, 1, { 50, 50, 0 } );
    const struct
    {
        int32 status;
        const char* settings;
        bool isFound;
    } rows[] = { { -1, "", false },
                 { -1, "min stage = 2", true },
                 { -1, "min stage = 4", false },
                 { 0, "min stage = 4", true } };
    for( const auto& row : rows )
    {
        // Confidence 4 less 3 stages leaves 1, and 1 / (1 + 1) is 0.5. With status -1 the 3 stages
        // are enough for a minimum of 2 but not of 4; with status 0 the minimum does not matter.
        exc_Tracer::step = [&]( const eim_ByteImage&, vlf_WayPoint& wayPointA )
        {
            wayPointA.status = row.status;
            wayPointA.stage = 3;
            wayPointA.confidence = 4;
        };
        egp_SpatialGraph found;
        EXPECT_EQ( revisor( row.settings ).process( image, before, found ), row.isFound ? 0.5f : -1.0f );
        EXPECT_EQ( found.nodeCount(), row.isFound ? 3 : 0 );
    }
}

TEST_F( vlf_TracerRevisorTest, AnotherTracerMayCorrect )
{
    const eim_ByteImage image( 100, 100 );
    const egp_SpatialGraph before = face( {}, 1, { 50, 50, 0 } );
    exc_Tracer::step = []( const eim_ByteImage&, vlf_WayPoint& wayPointA )
    {
        // Serves both tracers: the first call accepts, the second sees a counted stage and
        // rejects, which must not lose the face. Two shifts by 3 lead from 50 to 56.
        wayPointA.status = wayPointA.stage ? -1 : 0;
        ++wayPointA.stage;
        wayPointA.confidence += 2;
        wayPointA.pos.x += 3;
    };
    egp_SpatialGraph found;
    EXPECT_FLOAT_EQ( revisor( "post tracer ref = exc_Tracer" ).process( image, before, found ), 0.75f );
    EXPECT_NEAR( found.centroid().x, 56, 0.01 );
    EXPECT_NEAR( found.centroid().z, before.centroid().z, 0.01 );
}

TEST_F( vlf_TracerRevisorTest, RefusesWhatItCannotFollow )
{
    egp_SpatialGraph graph;
    EXPECT_THAT( raised( [&] { revisor().process( eim_IntImage(), graph, graph ); } ),
                 HasSubstr( "must be eim_ByteImage" ) );
    // The image has the right type here, so the error comes from the main tracer, which is not
    // set.
    EXPECT_THAT( raised( [&] { vlf_TracerRevisor().process( eim_ByteImage(), graph, graph ); } ),
                 HasSubstr( "vlf_Tracer" ) );
}
