/*
 * Places a middle node and a tip node with two models of the same four corners and compares the
 * resulting matrix with values worked out by hand. The face that is processed has the corners
 * only, so both places must come from fitting the models.
 */
#include "vlf_TwoPointPoseEstimator.h"

#include "egp_testing.h"
#include "vlf_lib.h"

using ebs_testing::written;

using vlf_TwoPointPoseEstimatorTest = ebs_testing::Library<vlf_initLib>;

// Four corners of a face; a model has one more node.
static egp_SpatialGraph face( const ets_Float3DVec* extraA = nullptr )
{
    std::vector<ets_Float3DVec> places = { { 0, 0, 0 }, { 10, 0, 4 }, { 0, 10, 4 }, { 10, 10, 0 } };
    // The extra node comes last, behind the corners 0 to 3, and the estimator asks for it as id 4.
    if( extraA )
        places.push_back( *extraA );
    return egp_testing::graphAt( places );
}

TEST_F( vlf_TwoPointPoseEstimatorTest, TellsPoseByTwoPoints )
{
    const auto pose = []( const ets_Float3DVec& tipA, const char* correctionA )
    {
        const ets_Float3DVec middle( 5, 5, 0 );
        vlf_TwoPointPoseEstimator estimator;
        ebs_testing::read( estimator, "vlf_TwoPointPoseEstimator 1.00 graph 1 = ebs_ObjectRef to " +
                                          written( face( &middle ) ) + " graph 2 = ebs_ObjectRef to " +
                                          written( face( &tipA ) ) +
                                          " id 1 = 4 id 2 = 4 spheric z correction = " + correctionA );
        ets_Float3DMat mat;
        estimator.process( face(), mat );
        return mat;
    };
    // Model and face have the same size, so the corrected depth equals the measured one and both
    // settings must agree.
    for( const char* const correction : { "false", "true" } )
    {
        const ets_Float3DMat straight = pose( { 5, 5, 10 }, correction );
        // From (5, 5, 0) to (15, 5, 10) the direction is (10, 0, 10), or about (0.707, 0, 0.707)
        // at length 1. The correction finds the same z: the root of 200 - 100 is 10.
        const ets_Float3DMat aside = pose( { 15, 5, 10 }, correction );
        for( int32 row = 0; row < 3; ++row )
            for( int32 col = 0; col < 3; ++col )
                EXPECT_NEAR( straight.at[row][col], row == col, 1e-5 );
        EXPECT_NEAR( aside.at[0][2], -std::sqrt( 0.5 ), 1e-5 );
        EXPECT_NEAR( aside.at[2][0], std::sqrt( 0.5 ), 1e-5 );
    }
}
