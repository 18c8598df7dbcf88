/*
 * Checks the steps that turn what a scan sees into detections: clipping the searched region,
 * averaging a group of hits, merging groups, and leaving places out. The helpers build thresholds
 * for a patch of 20 by 20 pixels and average hits in the order given, so that each expected number
 * can be reckoned by hand. The tests of merging go through a recorder, which has to be started
 * before hits are added and again before the next picture.
 */
#include "vde_Scan.h"

#include "ebs_testing.h"
#include "eim_ByteImage.h"
#include "vde_AngleMap.h"
#include "vde_Detector.h"
#include "vde_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;
using vde_ScanTest = Library<vde_initLib>;

static vde_HitMerging merging()
{
    vde_HitMerging merging;
    merging.patchWidth = merging.patchHeight = 20;
    merging.overlapThr = 0.2f;
    merging.outlierRollDev = 30;
    merging.outlierLogScaleDev = 2;
    merging.outlierCenterDev = 0.5f;
    return merging;
}

// The order is that of the list, so the strongest hit need not come first.
static vde_DetInfo average( std::initializer_list<vde_DetInfo> hitsA, const vde_HitMerging& mergingA = merging() )
{
    const auto hits = arrOf<vde_DetInfoArr>( hitsA );
    ebs_IntArr order;
    order.size( hits.size() );
    order.fillIndex();
    return vde_weightedAverage( hits, order, 0, hits.size(), mergingA, vde_Detector::record() );
}

TEST_F( vde_ScanTest, RegionsWithoutAreaStandForTheWholeImage )
{
    const eim_ByteImage image( 40, 30 );
    // With these limits the difference of two edges does not fit into an int32: least - most could
    // wrap to 1 and pass for a height, though the region in the last row is upside down.
    const int32 least = std::numeric_limits<int32>::min(), most = std::numeric_limits<int32>::max();
    const struct
    {
        ets_IntRect region, searched;
    } rows[] = { { { 5, 6, 50, 20 }, { 5, 6, 40, 20 } },
                 { { least, 6, most, most }, { 0, 6, 40, 30 } }, // wider than a number tells
                 { { 20, 5, 20, 9 }, { 0, 0, 40, 30 } },
                 { { 5, most, 20, least }, { 0, 0, 40, 30 } } };
    for( const auto& row : rows )
        EXPECT_EQ( written( vde_searchedRegion( row.region, image ) ), written( row.searched ) );
}

TEST_F( vde_ScanTest, HitsAreAveragedByTheirActivity )
{
    // Both centres are ( 40, 40 ).
    vde_DetInfo info = average( { { { 30, 30, 1 }, 100, 8, 0, 170, 2 }, { { 0, 0, 4 }, 300, 0, 4, -170, 1 } } );
    // Scales are averaged by their logarithms: weights of 100 and 300 on scales 1 and 4 give 4 to
    // the power of 300 / 400, about 2.83.
    EXPECT_NEAR( info.uls.z, std::pow( 4, 0.75 ), 1e-5 );
    // The centre is what is averaged, not the corner. Half a patch of 20 at the new scale leads
    // back from 40 to the corner.
    EXPECT_NEAR( info.uls.x, 40 - 10 * info.uls.z, 1e-4 );
    EXPECT_FLOAT_EQ( info.act, 400 );
    EXPECT_FLOAT_EQ( info.tilt, 2 );
    EXPECT_FLOAT_EQ( info.pan, 3 );
    // From 170 to -170 it is 20 degrees across the half turn. Three quarters of that lead to 185,
    // which is -175; a plain mean would give -85.
    EXPECT_FLOAT_EQ( info.roll, -175 );
    EXPECT_EQ( info.hit, 2 );
    EXPECT_EQ( info.gdx, 1 ) << "the first of those with as many votes";

    // Each outlier breaks one threshold only: a roll of 31 exceeds 30; a centre 10 pixels away is
    // 0.5 widths, above 0.49; scale 9 has a logarithm of about 2.2, above 2, while its centre is
    // still ( 40, 40 ).
    const vde_DetInfo strong( { 30, 30, 1 }, 5, 0, 0, 0, 7 );
    for( const vde_DetInfo& outlier : { vde_DetInfo( { 30, 30, 1 }, 4, 0, 0, 31 ), vde_DetInfo( { 20, 30, 1 }, 4 ),
                                        vde_DetInfo( { -50, -50, 9 }, 4 ) } )
    {
        vde_HitMerging close = merging();
        close.outlierCenterDev = 0.49f;
        info = average( { outlier, strong }, close );
        EXPECT_EQ( info.hit, 1 );
        EXPECT_EQ( info.gdx, 7 );
        EXPECT_NEAR( info.uls.x, 30, 1e-5 );
    }

    // No deviation is below -1, not even the 0 of the best hit from itself. One hit must remain
    // all the same, or there would be nothing to average.
    vde_HitMerging damaged = merging();
    damaged.outlierRollDev = -1;
    EXPECT_EQ( average( { strong, strong }, damaged ).hit, 1 );

    info = average( { { { 30, 50, 2 }, 0 }, { { 34, 50, 2 }, 0 } } );
    EXPECT_NEAR( info.uls.x, 32, 1e-4 ) << "patches that just reach the thresholds have a place, too";
    EXPECT_EQ( info.act, 0 );

    EXPECT_THAT( raised( [] { average( {} ); } ),
                 HasSubstr( "vdt_DetInfo vde_Detector::weightedAverage( .... ) const:\noffset + size out of range" ) );
}

struct Corrections : vde_AngleMap
{
    Corrections()
    {
        // The stream is ready here although it is declared further down, since members are
        // initialized before the body of the constructor runs.
        ebs_Fields f( in );
        anchorFields( f );
    }
    esm_InMemStream in = esm_InMemStream( text, sizeof text, esm_IO_ASCII );
    static constexpr char text[] = "src arr = ebs_FloatArr size = 1 ( 30 ) dst arr = ebs_FloatArr size = 1 ( 60 )";
};

TEST_F( vde_ScanTest, GroupsOfHitsBecomeDetections )
{
    vde_HitRecorder recorder;
    const auto add = [&]( float xA, float confidenceA, int32 statusA )
    {
        vde_Opinion opinion;
        opinion.confidence = confidenceA;
        opinion.status = statusA;
        vde_PoseSpecs specs;
        specs.pan = 15;
        recorder.add( opinion, specs, 3, { xA, 0, 1 } );
    };
    // The hits at 0 and 1 share most of their area and form one group; the one at 50 touches
    // neither. The last opinion is rejected, so it is no hit, but with 95000 it becomes the best
    // candidate.
    recorder.start();
    add( 0, 10000, 0 );
    add( 1, 10000, 1 );
    add( 50, 90000, 0 );
    add( 90, 95000, -1 );
    EXPECT_EQ( recorder.size(), 3 );

    vde_HitMerging merging = ::merging();
    const Corrections panMap;
    merging.panMap = &panMap;
    vde_DetInfoArr infos;
    const auto move = []( vde_DetInfo& infoA ) { infoA.uls.x += 100; };
    ASSERT_EQ( recorder.merge( merging, vde_Detector::record(), infos, move ), 2 );
    // The group of one comes first, as its 90000 exceed the 10000 + 10000 of the pair. The
    // correction then adds 100 to 50, and to the pair's mean of 0.5.
    EXPECT_EQ( infos[0].uls.x, 150 );
    EXPECT_EQ( infos[1].uls.x, 100.5f );
    EXPECT_FLOAT_EQ( infos[1].act, std::tanh( 1.0f ) );
    EXPECT_EQ( infos[1].pan, 30 );
    merging.hitLimit = 2;
    EXPECT_EQ( recorder.merge( merging, vde_Detector::record(), infos ), 1 );
    EXPECT_EQ( infos[0].hit, 2 );

    merging.hitLimit = 3;
    // No group has three hits, so the rejected candidate at 90 is the result, with its channel 3.
    ASSERT_EQ( recorder.merge( merging, vde_Detector::record(), infos ), 1 );
    EXPECT_EQ( infos[0].act, -1 );
    EXPECT_EQ( infos[0].uls.x, 90 );
    EXPECT_EQ( infos[0].gdx, 3 );
    recorder.start();
    ASSERT_EQ( recorder.merge( merging, vde_Detector::record(), infos ), 1 );
    EXPECT_EQ( infos[0].uls.x, 0 ) << "of an earlier picture";
    EXPECT_EQ( infos[0].act, -1 );
}

TEST_F( vde_ScanTest, RegionsTakePlacesOutOfAScan )
{
    ets_IntRectArr regions;
    regions.append( { 40, 20, 60, 40 } );
    regions.append( { 300, 0, 400, 100 } );
    vde_SkipRows rows;
    // Place x lies at pixel -8 + 2 * x, and a patch spans 20 by 10 pixels there. Columns 14 to 33
    // and rows 7 to 21 are left out; the second region lies outside the area and adds nothing.
    rows.set( regions, { 0, 0, 200, 200 }, { -8, -4, 2 }, 10, 5 );
    const auto skipped = [&]( int32 yA )
    {
        std::vector<int32> places;
        rows.goToRow( yA );
        for( int32 x = 0; x < 200; ++x )
            if( rows.skips( x ) )
                places.push_back( x );
        return places;
    };
    EXPECT_TRUE( skipped( 6 ).empty() );
    for( const int32 y : { 7, 21 } )
    {
        ASSERT_EQ( skipped( y ).size(), 20u );
        EXPECT_EQ( skipped( y )[0], 14 ) << "a patch from there ends where the region begins";
    }
    EXPECT_TRUE( skipped( 22 ).empty() );
}
