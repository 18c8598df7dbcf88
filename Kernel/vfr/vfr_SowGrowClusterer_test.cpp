/*
 * Checks the clusterers against similarities that each test sets pair by pair. Faces supplies the
 * cues and is at the same time the relator, so a test links faces, runs a call and compares the
 * ids, the returned count and sometimes the number of comparisons. Most expected ids follow from
 * the order in which founders are chosen, so a change to the weights or to the handling of ties
 * can alter them.
 */
#include "vfr_SowGrowClusterer.h"

#include "vfr_lib.h"
#include "vfr_simTesting.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace vfr_testing;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;

using vfr_SowGrowClustererTest = Library<vfr_initLib>;

TEST_F( vfr_SowGrowClustererTest, FindsPeopleAmongTheFacesThatHaveNone )
{
    Faces faces( 9, 0.1f );
    faces.link( { 1, 4, 5 }, 0.8f );
    faces.link( { 2, 6, 8 }, 0.9f );
    faces.link( 1, 2, 0.7f ); // not above the threshold
    ebs_IntArr ids = arrOf<ebs_IntArr>( { 3, -1, -1, -1, -7, -1, -1, -1, -1 } );
    const vfr_SowGrowClusterer clusterer;
    EXPECT_EQ( clusterer.createClusters( faces.cues, faces, ids ), 2 );
    // Id 3 is taken, so new ones start at 4. The faces linked by 0.9 score 0.2 + 0.2 each and
    // those linked by 0.8 only 0.1 + 0.1, so 2, 6 and 8 come first. Faces 3 and 7 have no link and
    // keep their -1.
    EXPECT_THAT( ids, ElementsAre( 3, 5, 4, -1, 5, 5, 4, -1, 4 ) );
    // Eight faces had no id, which makes 8 * 7 / 2 pairs. Face 0 has one and is not compared.
    EXPECT_EQ( faces.callCount, 28 );
    EXPECT_EQ( clusterer.createClusters( faces.cues, faces, ids ), 0 );

    ids = unassigned( 9 );
    // Only the links of 0.9 are above this threshold, so the group linked by 0.8 falls away.
    EXPECT_EQ( clusterer.createClusters( faces.cues, faces, ids, 0.85f ), 1 );
    EXPECT_EQ( ids.count( 0 ), 3 );
    ids.fill( 2 );
    EXPECT_EQ( clusterer.createClusters( faces.cues, faces, ids ), 0 );
    ebs_IntArr none;
    EXPECT_EQ( clusterer.createClusters( ebs_ObjectArr(), faces, none ), 0 );
    EXPECT_EQ( clusterer.assignClusters( ebs_ObjectArr(), faces, none, 0 ), 0 );
}

// The strongest link of 2 leads to the cluster of 0 and 1; so nobody comes to 3, which founded a cluster, and it
// follows.
TEST_F( vfr_SowGrowClustererTest, AFounderThatIsLeftAloneJoinsItsBestNeighbour )
{
    Faces faces( 6 );
    faces.link( 0, 1, 0.95f );
    faces.link( 0, 2, 0.9f );
    faces.link( 2, 3, 0.85f );
    faces.link( 4, 5, 0.8f );
    ebs_IntArr ids = unassigned( 6 );
    EXPECT_EQ( vfr_SowGrowClusterer().createClusters( faces.cues, faces, ids ), 2 );
    EXPECT_THAT( ids, ElementsAre( 0, 0, 0, 0, 1, 1 ) );
}

TEST_F( vfr_SowGrowClustererTest, DealsTheMembersOfLargeClusters )
{
    Faces faces( 7 );
    faces.link( { 0, 1, 2, 4, 6 }, 0.9f );
    faces.link( { 3, 5 }, 0.8f );
    ebs_IntArr ids = unassigned( 7 );
    EXPECT_EQ( vfr_SowGrowClusterer().createClusters( faces.cues, faces, ids, -1, 2 ), 4 );
    // Before the split, the five faces are cluster 0 and the other two cluster 1. Five members at
    // a limit of 2 make three parts, dealt as 0, 1, 2, 0, 1, and cluster 1 moves up to 3.
    EXPECT_THAT( ids, ElementsAre( 0, 1, 2, 3, 0, 3, 1 ) );
}

TEST_F( vfr_SowGrowClustererTest, JoinsClustersWithManyLinks )
{
    Faces faces( 9 );
    faces.link( { 0, 1, 2, 3, 4 }, 0.9f );
    // This lifts the score of 0 to 0.25 + 3 * 0.2 = 0.85, above the 4 * 0.2 + 3 * 0.01 = 0.83 of
    // face 4. If 4 were the founder, 5, 6 and 7 would be its neighbours and there would be one
    // cluster from the start.
    faces.link( 0, 1, 0.95f );
    faces.link( { 5, 6, 7, 8 }, 0.9f );
    for( const int32 other : { 5, 6, 7 } )
        faces.link( 4, other, 0.71f );
    const auto clusters = [&]( float fuseThrA )
    {
        vfr_SowGrowClusterer clusterer;
        clusterer.fuseThr = fuseThrA;
        ebs_IntArr ids = unassigned( 9 );
        return clusterer.createClusters( faces.cues, faces, ids );
    };
    EXPECT_EQ( clusters( 1 ), 2 );
    EXPECT_EQ( clusters( 0.75f ), 2 ); // 3 links for 4 members
    // 3 links are more than 4 * 0.5 = 2, so the four faces go to the cluster of five.
    EXPECT_EQ( clusters( 0.5f ), 1 );
}

// Blocks of at most 10 have 8, 8 and 9 faces, and the last one is the first.
TEST_F( vfr_SowGrowClustererTest, WorksInBlocksOfBoundedCost )
{
    const Faces faces( 25, 0.9f );
    vfr_SowGrowClusterer clusterer;
    clusterer.createClustersPairsCap = 100;
    ebs_IntArr ids = unassigned( 25 );
    EXPECT_EQ( clusterer.createClusters( faces.cues, faces, ids ), 3 );
    std::vector<int32> expected( 25, 0 );
    std::fill_n( expected.begin(), 16, 1 );
    std::fill_n( expected.begin(), 8, 2 );
    EXPECT_THAT( ids, ElementsAreArray( expected ) );
    // Pairs within blocks of 8, 8 and 9; faces from different blocks are not compared.
    EXPECT_EQ( faces.callCount, 28 + 28 + 36 );

    // ( 20 + 2 ) * 2 pairs are fewer than 50, and with 3 they are more.
    clusterer.assignClustersPairsCap = 50;
    ids.fill( 7 );
    for( const int32 index : { 1, 5, 9, 13, 17 } )
        ids[index] = -1;
    faces.callCount = 0;
    EXPECT_EQ( clusterer.assignClusters( faces.cues, faces, ids, -1 ), 5 );
    EXPECT_EQ( ids.count( 7 ), 25 );
    // The five faces meet the 20 known ones in 100 comparisons, and there are at most 10 more
    // among themselves.
    EXPECT_LE( faces.callCount, 5 * 25 );
}

TEST_F( vfr_SowGrowClustererTest, BringsFacesToPeopleWhoAreKnown )
{
    // The highest id there is. Assigning makes no new ids and can work with it, while creating
    // must fail.
    constexpr int32 last = 2147483647;
    Faces faces( 7 );
    faces.link( 0, 2, 0.8f );
    faces.link( 1, 2, 0.9f );
    faces.link( 2, 3, 0.75f ); // which comes to 1 through 2
    faces.link( 4, 5, 0.95f );
    faces.link( 0, 6, 0.65f );
    ebs_IntArr ids = arrOf<ebs_IntArr>( { 5, last, -1, -4, -1, -1, -1 } );
    const vfr_SowGrowClusterer clusterer;
    EXPECT_EQ( clusterer.assignClusters( faces.cues, faces, ids, -1 ), 2 );
    // 2 prefers the 0.9 of face 1 to the 0.8 of face 0. 4 and 5 are linked only to each other, and
    // assigning founds no cluster for them. 6 has 0.65, which is below the default of 0.7.
    EXPECT_THAT( ids, ElementsAre( 5, last, last, last, -1, -1, -1 ) );
    EXPECT_EQ( clusterer.assignClusters( faces.cues, faces, ids, 0.6f ), 1 );
    EXPECT_EQ( ids[6], 5 );
    EXPECT_THAT( raised( [&] { clusterer.createClusters( faces.cues, faces, ids ); } ),
                 HasSubstr( "no ids are left" ) );
    ids = unassigned( 7 );
    // With no known face there is nobody to follow, and the call ends before it compares anything.
    EXPECT_EQ( clusterer.assignClusters( faces.cues, faces, ids, -1 ), 0 );
}

TEST_F( vfr_SowGrowClustererTest, RefusesCallsThatMakeNoSense )
{
    const Faces faces( 3 );
    vfr_SowGrowClusterer clusterer;
    ebs_IntArr ids = unassigned( 2 );
    EXPECT_THAT( raised( [&] { clusterer.createClusters( faces.cues, faces, ids ); } ),
                 HasSubstr( "2 ids for 3 cues" ) );
    EXPECT_THAT( raised( [&] { clusterer.assignClusters( faces.cues, faces, ids, 0 ); } ),
                 HasSubstr( "2 ids for 3 cues" ) );
    ids = unassigned( 3 );
    // -1 is left out because it stands for no limit.
    for( const int32 cap : { 0, -2 } )
    {
        clusterer.createClustersPairsCap = clusterer.assignClustersPairsCap = cap;
        EXPECT_THAT( raised( [&] { clusterer.createClusters( faces.cues, faces, ids ); } ), HasSubstr( "pairs cap" ) );
        EXPECT_THAT( raised( [&] { clusterer.assignClusters( faces.cues, faces, ids, 0 ); } ),
                     HasSubstr( "pairs cap" ) );
    }
}

TEST_F( vfr_SowGrowClustererTest, FacesFromOnePictureAreDifferentPeople )
{
    Faces faces( 5 );
    faces.link( 0, 1, 0.9f );
    faces.link( 1, 2, 0.85f );
    faces.link( 0, 2, 0.9f );
    faces.link( 2, 3, 0.8f );
    faces.link( 3, 4, 0.9f );
    faces.stamps = { { 0, 77 }, { 2, 77 } };
    const auto clusters = [&]
    {
        ebs_IntArr ids = unassigned( 5 );
        vfr_SowGrowStampClusterer().createClusters( faces.cues, faces, ids );
        return ids;
    };
    // The 0.9 between 0 and 2 makes no link, as they share a stamp. 1 founds the first cluster and
    // 0 joins it by 0.9, before 2 can by 0.85. That shuts the cluster to 2, which turns to its
    // link of 0.8 with 3.
    EXPECT_THAT( clusters(), ElementsAre( 0, 0, 1, 1, 1 ) );
    faces.link( 0, 2, 0.99f ); // the same face, found twice
    // 0.99 is above maxSimThr, so the shared stamp no longer parts the two, and 2 follows 0.
    EXPECT_THAT( clusters(), ElementsAre( 0, 0, 0, 1, 1 ) );

    ebs_IntArr ids = arrOf<ebs_IntArr>( { 2000000000, -1, -1, -1, -1 } );
    faces.link( 0, 2, 0.9f );
    EXPECT_EQ( vfr_SowGrowStampClusterer().assignClusters( faces.cues, faces, ids, -1 ), 1 );
    // 1 joins 0 and 2 may not. 3 and 4 could reach the cluster only through 2, so they stay
    // without an id as well.
    EXPECT_THAT( ids, ElementsAre( 2000000000, 2000000000, -1, -1, -1 ) );

    vfr_SowGrowStampClusterer clusterer;
    // The call below names no threshold, so this one holds. It is the case in which the similarity
    // of noLink equals the threshold and must not pass for a link.
    clusterer.simThr = -INFINITY;
    Faces strangers( 2 );
    strangers.stamps = { { 0, 77 }, { 1, 77 } };
    ids = unassigned( 2 );
    EXPECT_EQ( clusterer.createClusters( strangers.cues, strangers, ids ), 0 ) << "they have nobody to follow";
}

TEST_F( vfr_SowGrowClustererTest, StampsHoldForAnySimilarities )
{
    uint32 random = 1;
    int32 created = 0;
    // The sequence is the same in each run. Masking with endA - 1 needs an endA that is a power of
    // two.
    const auto next = [&random]( uint32 endA )
    { return ( random = random * 1664525 + 1013904223 ) >> 8 & ( endA - 1 ); };
    for( int32 round = 0; round < 50; ++round )
    {
        constexpr int32 count = 24;
        Faces faces( count );
        for( int32 i = 0; i < count; ++i )
        {
            // Values from 0 to 7, where 0 means no picture. With 24 faces, many share a stamp.
            faces.stamps[i] = next( 8 );
            for( int32 j = 0; j < i; ++j )
                faces.link( i, j, float( next( 1024 ) ) / 1024 );
        }
        ebs_IntArr ids = unassigned( count );
        for( int32 i = 0; i < 4; ++i )
            ids[i] = i;
        vfr_SowGrowStampClusterer clusterer;
        // For 4 known faces and a cap of 60 the size is sqrt( 2 * 2 + 60 ) - 2 = 6, so the 20
        // others are split. These rounds test the picture rule across blocks, the others within a
        // single run.
        clusterer.assignClustersPairsCap = round % 2 ? 60 : -1; // blocks of 6
        clusterer.assignClusters( faces.cues, faces, ids, 0.8f );
        created += clusterer.createClusters( faces.cues, faces, ids, 0.6f );
        for( int32 i = 0; i < count; ++i )
            for( int32 j = 0; j < i; ++j )
            {
                const bool isOnePicture = faces.stamps[i] != 0 && faces.stamps[i] == faces.stamps[j];
                // Two faces without a cluster may have the same negative id, which does not make
                // them one person.
                const bool isOnePerson = ids[i] == ids[j] && ids[i] >= 0;
                EXPECT_TRUE( !isOnePicture || !isOnePerson || faces.sims.at( { j, i } ) > clusterer.maxSimThr )
                    << round;
            }
    }
    // Without new clusters the checks above would prove little about createClusters.
    EXPECT_GT( created, 0 );
}

// 0 is most like the others. Then 2 is nearest to their mean similarity of 0.6, and of the rest, whose best
// similarities are 0.9 and 0.5, the first.
TEST_F( vfr_SowGrowClustererTest, PicksFacesThatStandForAll )
{
    Faces faces( 4, 0.1f );
    faces.link( 0, 1, 0.9f );
    faces.link( 0, 2, 0.5f );
    faces.link( 0, 3, 0.4f );
    faces.link( 2, 3, 0.5f );
    const auto pick = [&]( int32 sizeA )
    {
        // The old content must not show up in any result.
        ebs_IntArr picked = arrOf<ebs_IntArr>( { 9 } );
        const int32 size = vfr_SowGrowClusterer().createClusterSubSet( faces.cues, faces, sizeA, picked );
        EXPECT_EQ( size, picked.size() );
        return picked;
    };
    EXPECT_THAT( pick( -1 ), ElementsAre() );
    // The squares for 0 add up to 0.81 + 0.25 + 0.16 = 1.22, against 0.83 for face 1, the next
    // best.
    EXPECT_THAT( pick( 1 ), ElementsAre( 0 ) );
    EXPECT_THAT( pick( 3 ), ElementsAre( 0, 2, 1 ) );
    EXPECT_THAT( pick( 4 ), ElementsAre( 0, 1, 2, 3 ) );
    EXPECT_THAT( pick( 5 ), ElementsAre( 0, 1, 2, 3 ) );
}
