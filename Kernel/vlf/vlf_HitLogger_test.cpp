/*
 * Tests how hits are linked, pruned and averaged, using loggers that are set up from text. The
 * helper clusters turns the result into a flat list of place and weight, heaviest cluster first,
 * which the tests compare with numbers worked out by hand.
 */
#include "vlf_HitLogger.h"

#include "ebs_testing.h"
#include "vlf_lib.h"

#include <gmock/gmock.h>

using ebs_testing::raised;
using testing::ElementsAre;
using testing::HasSubstr;

using vlf_HitLoggerTest = ebs_testing::Library<vlf_initLib>;

static vlf_HitLogger logger( const char* settingsA )
{
    vlf_HitLogger logger;
    logger.fromString( ebs_String( "vlf_HitLogger 1.00 { %s }", settingsA ) );
    return logger;
}

// The place and the weight of each cluster.
static std::vector<float> clusters( vlf_HitLogger& loggerA )
{
    std::vector<float> clusters;
    // cluster runs again before each pass, so this also relies on its giving the same result when
    // repeated.
    for( int32 i = 0; i < loggerA.cluster(); ++i )
    {
        const vlf_Hit hit = loggerA.avgHit( i );
        clusters.push_back( hit.vec[0] );
        clusters.push_back( hit.weight );
    }
    return clusters;
}

TEST_F( vlf_HitLoggerTest, JoinsHitsWithTheNearestHeavierOne )
{
    // In the third row all hits join the first: ( 2 * 3 + 4 * 1 ) / 8 = 1.25. In the fourth the
    // last one is linked too, but its squared distance of 16 from the root exceeds 9, which leaves
    // 2 * 3 / 8 = 0.75. In the last row the total weight is -3, so the offset of 1 * -2 is not
    // divided.
    const struct
    {
        const char* settings;
        std::vector<std::pair<float, float>> hits; // place and weight
        std::vector<float> clusters;
    } rows[] = {
        { "collect distance = 3", { { 0, 3 }, { 2, 1 }, { 10, 5 } }, { 10, 5, 0.5f, 4 } },
        { "collect distance = 3", { { 2, 1 }, { 10, 5 }, { 0, 3 } }, { 10, 5, 0.5f, 4 } }, // in any order
        { "collect distance = 3", { { 0, 4 }, { 2, 3 }, { 4, 1 } }, { 1.25f, 8 } },        // through one in between
        { "collect distance = 3 prune distance = 3", { { 0, 5 }, { 2, 3 }, { 4, 1 } }, { 0.75f, 8 } },
        { "collect distance = 3 prune distance = 0", { { 0, 4 }, { 2, 3 }, { 0, 1 } }, { 0, 5 } },
        { "collect distance = 3 min weight = 2", { { 0, 2 }, { 1, 1.9f } }, { 0, 2 } },
        { "", { { 0, 2 }, { 0, 2 }, { 0, 1 } }, { 0, 2, 0, 2, 0, 1 } }, // no distance is below 0
        { "collect distance = 3", { { 0, -1 }, { 1, -2 } }, { -2, -3 } },
    };
    for( const auto& row : rows )
    {
        vlf_HitLogger logger = ::logger( row.settings );
        // The second coordinate is the same for all and adds nothing to the distances.
        for( const auto& [place, weight] : row.hits )
            logger.add( { ets_Float2DVec( place, 7 ), weight } );
        EXPECT_EQ( clusters( logger ), row.clusters ) << row.settings;
        EXPECT_EQ( clusters( logger ), row.clusters ) << "once more: " << row.settings;
    }
}

TEST_F( vlf_HitLoggerTest, TheLaterOfEqualHitsLeads )
{
    vlf_HitLogger logger = ::logger( "collect distance = 3 prune distance = 1.5" );
    logger.add( { ets_Float2DVec( 0, 0 ), 2 } );
    logger.add( { ets_Float2DVec( 2, 0 ), 2 } );
    // The second hit leads, and the first lies at a squared distance of 4 from it, beyond 2.25, so
    // neither its place nor its weight counts.
    EXPECT_THAT( clusters( logger ), ElementsAre( 2, 2 ) );
}

TEST_F( vlf_HitLoggerTest, BeginsAnewAfterClusters )
{
    // The huge number is clamped to 1024 by add, so it does not lead to a huge allocation.
    vlf_HitLogger logger = ::logger( "collect distance = 3 pre alloc = 2000000000" );
    EXPECT_EQ( logger.cluster(), 0 );
    for( const float place : { 1.0f, 20.0f } )
        logger.add( { ets_Float2DVec( place, 0 ), 1 } );
    EXPECT_EQ( logger.cluster(), 2 );
    // Drops the two hits before, since they have been clustered.
    logger.add( { ets_Float2DVec( 5, 0 ), 1 } );
    EXPECT_EQ( logger.clusterCount(), 0 );
    EXPECT_THAT( clusters( logger ), ElementsAre( 5, 1 ) );
    // A copy does not take the clusters along.
    EXPECT_EQ( vlf_HitLogger( logger ).clusterCount(), 0 );
    // The logger has one cluster by now, so 1 is the first index out of range.
    EXPECT_THAT( raised( [&] { logger.avgHit( 1 ); } ),
                 HasSubstr( "vlf_Hit vlf_HitLogger::avgHit( int32 clusterIndexA ) const:\nindex out of range" ) );
}

TEST_F( vlf_HitLoggerTest, MeasuresAsItIsTold )
{
    vlf_HitLogger logger = ::logger( "collect distance = 3" );
    // The result is compared with the squared collect distance as it is: 8 is below 9 and joins
    // the first two hits, though they are 400 apart in the other coordinate, and 100 stays alone.
    logger.setDistanceFunction( []( const vlf_Hit& hit1A, const vlf_Hit& hit2A )
                                { return std::fabs( hit1A.vec[1] - hit2A.vec[1] ); } );
    for( const float y : { 0.0f, 8.0f, 100.0f } )
        logger.add( { ets_Float2DVec( 50 * y, y ), 1 } );
    EXPECT_EQ( logger.cluster(), 2 );
}
