/*
 * Checks the scalar Kalman filter by numbers worked out by hand, then both rigid filters on a
 * made-up head that is moved, scaled and turned. The filters are built from text, with a reference
 * that lies off the origin, and their output is compared point by point with the head at the
 * expected place. Most cases leave the scalar filters out, so that a single one can be watched.
 */
#include "vtr_Filter.h"

#include "ebs_testing.h"
#include "egp_testing.h"
#include "vde_Pose.h"
#include "vtr_lib.h"
#include "vtr_ScalarFilter.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;
using vtr = Library<vtr_initLib>;

// Ends before the value of r, which the tests append.
static const std::string steady = "vtr_KalmanScalarFilter 1.00 p init = ( 1, 1, 0 ) q = ( 0, 0, 0 ) r = ";

TEST_F( vtr, KalmanFilterLearnsTheRate )
{
    ebs_ObjectRef ref = objectOf( steady + "1" );
    auto& filter = ref.object<vtr_ScalarFilter>();
    filter.reset();
    EXPECT_EQ( filter.process( -2, 7 ), 7 );
    // With stamps below zero the 9 comes back as it is. The same step of 2 within a timed second
    // would give 7 + 4 / 3.
    EXPECT_EQ( filter.process( -1, 9 ), 9 ) << "no time yet";
    filter.reset();
    EXPECT_EQ( filter.process( 10, 0 ), 0 );
    // P00 has grown from 1 to 2 after a second, so the gain is 2 / ( 2 + 1 ) and 2 / 3 of the step
    // from 0 to 2 is taken.
    EXPECT_FLOAT_EQ( filter.process( 11, 2 ), 4.0f / 3 );
    // The rate learned is 2 / 3 per second, and two seconds pass.
    EXPECT_FLOAT_EQ( filter.predict( 13 ), 4.0f / 3 + 2 * 2.0f / 3 );
    // x = 2 and P00 = 2 are expected, so that a gain of 2 / ( 2 + 2 ) is left with twice the noise.
    EXPECT_FLOAT_EQ( filter.process( 12, 6, 2 ), 4 );
    EXPECT_FLOAT_EQ( filter.predict( 13 ), 4 + 2.0f / 3 + 4 * ( 2.0f / 3 ) / 4 );

    vtr_KalmanScalarFilter sure;
    sure.reset();
    // Each value is its own time stamp too, so the last step even goes back in time, from 5 to -1.
    for( const float value : { 3.0f, 5.0f, -1.0f } )
        EXPECT_EQ( sure.process( value, value ), 3 ) << "without any noise nothing is corrected";
}

namespace
{

// A head around the origin, as it may be seen in a picture.
egp_SpatialGraph head( const ets_Float3DVec& poseA = {}, float scaleA = 1, const ets_Float3DVec& centerA = {} )
{
    // The coordinates add up to zero on each axis, for y -4 - 4 + 2 + 16 - 10, so the centred
    // reference equals head(). The differing depths let pan and tilt be measured.
    egp_SpatialGraph graph =
        egp_testing::graphAt( { { -10, -4, 0 }, { 10, -4, 0 }, { 0, 2, 8 }, { 0, 16, -2 }, { 0, -10, -6 } } );
    ets_Float3DMat mat = vde_poseMat( poseA, 1 );
    graph.transform( { centerA, mat *= scaleA } );
    return graph;
}

ebs_ObjectRef filterOf( const std::string& classA, const std::string& xFilterA,
                        const std::string& rollFilterA = "NULL" )
{
    egp_SpatialGraph reference = head();
    // Moved away so that the tests fail if the filter does not centre it.
    reference.translate( { 7, 8, 9 } );
    return objectOf( classA + " ref graph = " + written( reference ) + " x filter = " + xFilterA +
                     " y filter = NULL scale filter = NULL roll filter = " + rollFilterA +
                     ( classA == "vtr_RigidFilter 1.01" ? " pan filter = NULL tilt filter = NULL" : "" ) +
                     " smoothness = 1" );
}

void expectNear( const egp_SpatialGraph& graphA, const egp_SpatialGraph& expectedA )
{
    // Leaves this function on a mismatch, before the loop could index a node that graphA has and
    // expectedA lacks. The tolerance of 0.05 covers the rounded third in the rigid filter: at
    // double size it moves the farthest point by about 0.02.
    ASSERT_EQ( graphA.nodeCount(), expectedA.nodeCount() );
    for( int32 i = 0; i < graphA.nodeCount(); ++i )
        EXPECT_LT( ets_float3DVecDiff( graphA.node( i ).position, expectedA.node( i ).position ).norm(), 0.05 ) << i;
}

} // namespace

TEST_F( vtr, RigidFiltersPutTheReferenceWhereTheFaceIs )
{
    const struct
    {
        const char* filter;
        // The planar filter gets roll alone, since it has no parameters for pan and tilt.
        egp_SpatialGraph seen;
    } rows[] = { { "vtr_RigidPlanarFilter 1.00", head( { 0, 0, 30 }, 2, { 100, 50, 0 } ) },
                 { "vtr_RigidFilter 1.01", head( { 10, -20, 30 }, 2, { 100, 50, 0 } ) } };
    for( const auto& [text, seen] : rows )
    {
        ebs_ObjectRef ref = filterOf( text, "NULL" );
        auto& filter = ref.object<vtr_Filter>();
        egp_SpatialGraph graph;
        EXPECT_EQ( filter.predict( 1, graph ), 0 );
        expectNear( graph, head() );
        EXPECT_EQ( filter.process( 0.75f, 1, seen, graph ), 0.75f );
        expectNear( graph, seen );
        EXPECT_EQ( filter.predict( 2, graph ), 0.75f );
        expectNear( graph, seen );
        filter.reset();
        EXPECT_EQ( filter.predict( 2, graph ), 0 );
    }
    egp_SpatialGraph graph;
    // The error is raised in the base class but must name the derived one.
    EXPECT_THAT(
        raised( [&] { vtr_RigidFilter().process( 1, 1, head(), graph ); } ),
        HasSubstr( "float vtr_RigidFilter::process( float confidenceA, double timeStampA, const "
                   "egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const:\nreference graph missing" ) );
}

TEST_F( vtr, RigidFiltersSmoothByConfidence )
{
    // x goes from 0 to 30 in a second with P00 = 2. Confidence 1 gives the gain 2 / 3 and x = 20;
    // confidence 0.5 doubles the noise, the gain is 2 / 4 and x = 15. y has no filter and takes
    // the 6 at once.
    for( const char* const text : { "vtr_RigidPlanarFilter 1.00", "vtr_RigidFilter 1.01" } )
        for( const auto& [confidence, x] : { std::pair( 1.0f, 20.0f ), std::pair( 0.5f, 15.0f ) } )
        {
            ebs_ObjectRef ref = filterOf( text, steady + "1" );
            auto& filter = ref.object<vtr_Filter>();
            egp_SpatialGraph graph;
            filter.process( 1, 1, head(), graph );
            filter.process( confidence, 2, head( {}, 1, { 30, 6, 0 } ), graph );
            expectNear( graph, head( {}, 1, { x, 6, 0 } ) );

            graph = head( {}, 1, { 90, 6, 0 } );
            // The filtered place lags behind the jump to 90, so the graph must stay as measured.
            filter.smooth( 1, 3, 0.99f, graph );
            expectNear( graph, head( {}, 1, { 90, 6, 0 } ) );
            EXPECT_EQ( filter.predict( 3, graph ), 0 ) << "too far away, so it starts afresh";
        }
}

TEST_F( vtr, RigidFiltersFollowHeadsThatHangUpsideDown )
{
    for( const char* const text : { "vtr_RigidPlanarFilter 1.00", "vtr_RigidFilter 1.01" } )
    {
        ebs_ObjectRef ref = filterOf( text, "NULL", steady + "1" );
        auto& filter = ref.object<vtr_Filter>();
        egp_SpatialGraph graph;
        filter.process( 1, 1, head( { 0, 0, 174 } ), graph );
        // -174 is taken as 186, and 174 + 12 * 2 / 3 = 182. Without that the filter would swing
        // back through 0.
        filter.process( 1, 2, head( { 0, 0, -174 } ), graph );
        expectNear( graph, head( { 0, 0, 182 } ) ); // two thirds of the way

        for( const std::string& rollFilter : { std::string( "NULL" ), steady + "1" } )
        {
            const ebs_ObjectRef after = filterOf( text, "NULL", rollFilter );
            // A head of scale NAN has no finite motion. None of it may reach the next image,
            // whether or not roll has a filter.
            after.object<vtr_Filter>().process( 1, 1, head( {}, NAN ), graph );
            after.object<vtr_Filter>().process( 1, 2, head( { 0, 0, 20 } ), graph );
            expectNear( graph, head( { 0, 0, 20 } ) );
        }
    }
}
