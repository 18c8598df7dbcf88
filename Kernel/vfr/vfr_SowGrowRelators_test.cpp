#include "vfr_SowGrowRelators.h"

#include "vfr_lib.h"
#include "vfr_simTesting.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using namespace vfr_testing;
using testing::ElementsAre;
using testing::HasSubstr;

using vfr_SowGrowRelatorsTest = Library<vfr_initLib>;

TEST_F( vfr_SowGrowRelatorsTest, AreWrittenAndNeverRead )
{
    vfr_SowGrowClusterRelator old;
    EXPECT_EQ( written( old ), "vfr_SowGrowClusterRelator 1.00\nmin sow sim thr = 0.7\nmax sow sim thr = 0.98\n"
                               "grow sim thr =    0.7\n" );
    EXPECT_THAT( raised( [&] { read( old, written( old ) ); } ),
                 HasSubstr( "vfr_SowGrowClusterRelator::read( esm_InStream& inA ):\nvfr_SowGrowClusterRelator is "
                            "deprecated" ) );
    vfr_AdvancedSowGrowRelator advanced;
    EXPECT_THAT( written( advanced ), HasSubstr( "\ncompare clusters pairs cap = 10000\ncompare clusters norm =      "
                                                 "vfr_SIM_NORM_RMS\n" ) );
    EXPECT_THAT( raised( [&] { read( advanced, written( advanced, esm_IO_BINARY ) ); } ),
                 HasSubstr( "vfr_AdvancedSowGrowRelator is deprecated" ) );
}

// 0 and 4 are founders; 2 comes to 0 through 1. Nobody comes to 7.
TEST_F( vfr_SowGrowRelatorsTest, ClusterOnAllSimilarities )
{
    Faces faces( 9 );
    faces.link( 1, 3, 0.95f );
    faces.link( 1, 2, 0.9f );
    faces.link( 2, 8, 0.8f );
    faces.link( { 4, 5, 6 }, 0.85f );
    ebs_IntArr ids = unassigned( 9 );
    ids[0] = 2;
    const vfr_SowGrowClusterRelator relator;
    EXPECT_EQ( relator.createClusters( faces.cues, faces, ids, 0.75f, -1 ), 2 );
    EXPECT_THAT( ids, ElementsAre( 2, 3, 3, 3, 4, 4, 4, -1, 3 ) );

    faces.link( 0, 7, 0.5f );
    EXPECT_EQ( relator.assignClusters( faces.cues, faces, ids, -1 ), 0 );
    EXPECT_EQ( relator.assignClusters( faces.cues, faces, ids, 0.5f ), 1 );
    EXPECT_EQ( ids[7], 2 );

    ids = unassigned( 9 );
    EXPECT_EQ( relator.createClusters( faces.cues, faces, ids, 0.75f, 2 ), 4 );
    EXPECT_THAT( ids, ElementsAre( -1, 0, 1, 0, 2, 3, 2, -1, 1 ) );
}

TEST_F( vfr_SowGrowRelatorsTest, TheNewerOneDoesAsTheClustererAndTheClusterRelator )
{
    Faces faces( 4 );
    faces.link( 1, 3, 0.9f );
    ebs_IntArr ids = unassigned( 4 );
    const vfr_AdvancedSowGrowRelator relator;
    EXPECT_EQ( relator.createClusters( faces.cues, faces, ids, -1, -1 ), 1 );
    EXPECT_THAT( ids, ElementsAre( -1, 0, -1, 0 ) );
    faces.link( 0, 3, 0.9f );
    EXPECT_EQ( relator.assignClusters( faces.cues, faces, ids, -1 ), 1 );
    EXPECT_FLOAT_EQ( relator.compareClusters( valuesOf( { 1 } ), valuesOf( { 0.6f, -0.8f } ) ), 0.70710678f );
    EXPECT_EQ( relator.compareToCluster( Value( 1 ), valuesOf( { 0.5f, 0.25f } ) ), 0.5f );
}
