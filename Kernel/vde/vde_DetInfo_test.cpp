/*
 * Checks suppression, grouping and pruning on squares of 10 x 10 pixels times their size, placed
 * so that the shared areas can be counted by hand. One helper builds an array and the other
 * reduces it to its activities, so that a single comparison shows both what remains and in which
 * order.
 */
#include "vde_DetInfo.h"

#include "ebs_Sort.h"
#include "ebs_testing.h"
#include "vde_lib.h"

#include <gmock/gmock.h>

using ebs_testing::arrOf;
using testing::ElementsAre;
using vde_DetInfoTest = ebs_testing::Library<vde_initLib>;

static vde_DetInfoArr detections( std::initializer_list<vde_DetInfo> infosA )
{
    return arrOf<vde_DetInfoArr>( infosA );
}
static std::vector<float> acts( const vde_DetInfoArr& infosA )
{
    std::vector<float> acts;
    for( const vde_DetInfo& info : infosA )
        acts.push_back( info.act );
    return acts;
}

TEST_F( vde_DetInfoTest, StrongDetectionsReplaceThoseThatTheyOverlap )
{
    const vde_DetInfo weak( { 0, 0, 1 }, 1 ), strong( { 1, 1, 1 }, 3 ), far( { 30, 0, 2 }, 2 );
    const vde_DetInfo turned( { 1, 1, 1 }, 2.5f, 0, 20 ), rolled( { 2, 1, 1 }, 0.5f, 0, 0, 45 );

    // weak and strong share 9 x 9 = 81 of 100 pixels, well above a quarter. strong takes the hits
    // of weak and turned, 1 + 1 + 1 = 3, while rolled goes without being counted.
    vde_DetInfoArr infos = detections( { weak, far, strong, turned, rolled } );
    EXPECT_EQ( infos.suppressOverlaps( 0.25f, 10, 10 ), 2 );
    EXPECT_THAT( acts( infos ), ElementsAre( 3, 2 ) );
    EXPECT_EQ( infos[0].hit, 3 ) << "but not that of another roll";

    infos = detections( { weak, far, strong, turned, rolled } );
    // turned has a pan of 20 and therefore stays, so only the hit of weak is added.
    EXPECT_EQ( infos.suppressOverlapsSamePose( 0.25f, 10, 10 ), 3 );
    EXPECT_THAT( acts( infos ), ElementsAre( 3, 2.5f, 2 ) );
    EXPECT_EQ( infos[0].hit, 2 );

    infos = detections( { weak, strong } );
    EXPECT_EQ( infos.suppressOverlaps( 0.82f, 10, 10 ), 2 ) << "they share 81 of 100 pixels";
    EXPECT_EQ( infos.suppressOverlaps( 1, 10, 10 ), 2 );
    EXPECT_EQ( vde_DetInfoArr().suppressOverlaps( 0, 10, 10 ), 0 );
}

TEST_F( vde_DetInfoTest, ArraysOfDetectionsAreSuppressedTogether )
{
    auto places = arrOf<ets_Float3DVecArr>( { { 0, 0, 1 }, { 40, 0, 1 }, { 1, 0, 1 } } );
    auto acts = arrOf<ebs_FloatArr>( { 1, 2, 3 } ), extra = arrOf<ebs_FloatArr>( { 10, 20, 30 } );
    // The first and the third share 90 of 100 pixels; the extra values must move along with their
    // activities.
    EXPECT_EQ( vde_suppressOverlaps( 0.5f, 10, 10, places, acts, extra ), 2 );
    EXPECT_THAT( acts, ElementsAre( 3, 2 ) );
    EXPECT_THAT( extra, ElementsAre( 30, 20 ) );
    EXPECT_EQ( places[0].x, 1 );
}

TEST_F( vde_DetInfoTest, DetectionsAreGroupedAndPruned )
{
    vde_DetInfoArr infos = detections(
        { { { 40, 0, 1 }, 1, 0, 0, 0, 0, 5 }, { { 0, 0, 1 }, 2, 0, 0, 0, 0, 2 }, { { 1, 0, 1 }, 3, 0, 0, 0, 0, 1 } } );
    ebs_IntArr order, sizes;
    EXPECT_EQ( infos.mergeOverlaps( 0.5f, 10, 10, order, sizes ), 2 );
    EXPECT_THAT( order, ElementsAre( 2, 1, 0 ) );
    EXPECT_THAT( sizes, ElementsAre( 2, 1 ) );
    EXPECT_THAT( infos.sortIndex( ebs_DESCENDING ), ElementsAre( 2, 1, 0 ) );
    // Pruning goes by hits alone: the strongest has one hit and goes, the others keep their order.
    EXPECT_EQ( infos.pruneByHits( 2 ), 2 );
    EXPECT_THAT( acts( infos ), ElementsAre( 1, 2 ) );
}
