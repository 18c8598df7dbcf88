/*
 * Checks both cluster relators on small clusters whose similarities are known beforehand. The
 * standard one is tested for its norms, for the number of pairs it compares under a cap and for
 * repeatable draws. The mapping one is read from text, wrapped around a standard relator that
 * averages equal similarities, so that any difference in the result comes from the shift alone.
 */
#include "vfr_ClusterRelators.h"

#include "vfr_lib.h"
#include "vfr_simTesting.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using namespace vfr_testing;
using testing::HasSubstr;

using vfr_ClusterRelatorsTest = Library<vfr_initLib>;

TEST_F( vfr_ClusterRelatorsTest, CompareAllPairsOrAsManyAsTheCapAllows )
{
    vfr_StdClusterRelator relator;
    const ebs_ObjectArr cluster = valuesOf( { 0.6f, -0.8f } );
    // A cluster of one cue must give the same from both methods, so each norm is checked on both
    // at once.
    const auto sims = [&]( vfr_SimNorm normA )
    {
        relator.compareClustersNorm = relator.compareToClusterNorm = normA;
        const float sim = relator.compareToCluster( evc_Relator(), Value( 1 ), cluster );
        EXPECT_EQ( relator.compareClusters( evc_Relator(), valuesOf( { 1 } ), cluster ), sim );
        return sim;
    };
    EXPECT_FLOAT_EQ( sims( vfr_SIM_NORM_MAX ), 0.6f );
    EXPECT_FLOAT_EQ( sims( vfr_SIM_NORM_AVG ), -0.1f );
    EXPECT_FLOAT_EQ( sims( vfr_SIM_NORM_RMS ), 0.70710678f );
    relator.compareClustersNorm = relator.compareToClusterNorm = vfr_SIM_NORM_MAX;
    // The maximum starts at 0, so a negative similarity cannot bring it lower. The empty clusters
    // below give 0 under each norm.
    EXPECT_EQ( relator.compareToCluster( evc_Relator(), Value( -1 ), valuesOf( { 0.5f } ) ), 0 );
    EXPECT_EQ( relator.compareToCluster( evc_Relator(), Value( 1 ), ebs_ObjectArr() ), 0 );
    EXPECT_EQ( relator.compareClusters( evc_Relator(), cluster, ebs_ObjectArr() ), 0 );

    // All 100 pairs have the similarity 0.5, so the result is the same whichever are drawn, and
    // the count of calls tells how many were compared.
    const Faces faces( 10, 0.5f );
    const auto calls = [&]( int32 capA )
    {
        relator.compareClustersPairsCap = capA;
        faces.callCount = 0;
        // With no pair compared the norm is 0, not 0.5.
        EXPECT_EQ( relator.compareClusters( faces, faces.cues, faces.cues ), capA == 0 || capA < -1 ? 0 : 0.5f );
        return faces.callCount;
    };
    EXPECT_EQ( calls( 101 ), 100 );
    // 100 pairs at a cap of 100 are already drawn at random; the count is the same as for
    // comparing them all.
    EXPECT_EQ( calls( 100 ), 100 );
    EXPECT_EQ( calls( 7 ), 7 );
    EXPECT_EQ( calls( -1 ), 100 );
    EXPECT_EQ( calls( 0 ), 0 );
    EXPECT_EQ( calls( -2 ), 0 );
}

// The generator gives 16807, 282475249, 1622650073, 984943658 for the seed 0, out of 2147483647.
TEST_F( vfr_ClusterRelatorsTest, DrawTheSamePairsEachTime )
{
    Faces faces( 4 );
    // With size 4 the four draws become 0, 0, 3 and 1, which are the pairs ( 0, 0 ) and ( 3, 1 ).
    // Their average is ( 0.25 + 0.5 ) / 2 = 0.375.
    faces.link( 0, 0, 0.25f );
    faces.link( 3, 1, 0.5f );
    vfr_StdClusterRelator relator;
    relator.compareClustersPairsCap = 2;
    relator.compareClustersNorm = vfr_SIM_NORM_AVG;
    // The second round would draw other pairs if the generator went on from where it stopped.
    for( int32 i = 0; i < 2; ++i )
        EXPECT_EQ( relator.compareClusters( faces, faces.cues, faces.cues ), 0.375f );
}

// Switches the shift on for compareToCluster only, so compareClusters shows the unshifted value.
// Another inner relator can be given to test its refusal.
static std::string mapOf( const char* settingsA, const char* innerA = "vfr_StdClusterRelator 1.00 compare clusters "
                                                                      "pairs cap = -1 compare clusters norm = "
                                                                      "vfr_SIM_NORM_AVG compare to cluster norm = "
                                                                      "vfr_SIM_NORM_AVG" )
{
    return std::string( "vfr_SimMapClusterRelator 1.00 cluster relator = " ) + innerA +
           " apply to compareClusters = false apply to compareToCluster = true " + settingsA;
}

TEST_F( vfr_ClusterRelatorsTest, SmallClustersGetMore )
{
    vfr_SimMapClusterRelator relator;
    struct Row
    {
        int32 size;
        float sim;
        float result;
    };
    const auto check = [&]( const char* settingsA, std::initializer_list<Row> rowsA )
    {
        // Reading into the same relator replaces the settings of the check before.
        read( relator, mapOf( settingsA ) );
        for( const Row& row : rowsA )
        {
            const Faces faces( row.size, row.sim );
            // The results agree with a shift of a - b * log10( size ), where size stops at the
            // cap: 0.1 for one cue, 0.05 for ten and 0 for 100 or 200.
            EXPECT_FLOAT_EQ( relator.compareToCluster( faces, evc_IdCue(), faces.cues ), row.result ) << row.sim;
            EXPECT_FLOAT_EQ( relator.compareClusters( faces, faces.cues, faces.cues ), row.sim );
        }
    };
    // The last two rows lie halfway between a threshold and the end of the range, ( 1 - 0.9 ) / (
    // 1 - 0.8 ) and 0.1 / 0.2, and so get 0.05 of the 0.1.
    check( "cluster size cap = 100 a = 0.1 b = 0.05 t min = 0.2 t max = 0.8", { { 1, 0.5f, 0.6f },
                                                                                { 10, 0.5f, 0.55f },
                                                                                { 100, 0.5f, 0.5f },
                                                                                { 200, 0.5f, 0.5f },
                                                                                { 1, 0.9f, 0.95f },
                                                                                { 1, 0.1f, 0.15f } } );
    // Thresholds at 0 and 1 leave no room for fading; similarities beyond them must come back
    // unchanged, not as the result of a division by zero.
    check( "cluster size cap = 100 a = 0 b = 0 t min = 0 t max = 1", { { 1, -0.5f, -0.5f }, { 1, 1.5f, 1.5f } } );
}

TEST_F( vfr_ClusterRelatorsTest, RefuseSettingsThatLeadOutOfRange )
{
    const auto refusal = []( const std::string& textA )
    {
        // A new relator each time, so no earlier settings can hide what is wrong with the text.
        vfr_SimMapClusterRelator relator;
        return raised( [&] { read( relator, textA ); } );
    };
    const char* const good = "cluster size cap = 10 a = 0 b = 0 t min = 0 t max = 1";
    // A missing object and one of another class are refused alike.
    EXPECT_THAT( refusal( mapOf( good, "NULL" ) ), HasSubstr( "missing or incorrect clusterRelatorE" ) );
    EXPECT_THAT( refusal( mapOf( good, "ebs_IntObj 5" ) ), HasSubstr( "missing or incorrect clusterRelatorE" ) );
    EXPECT_THAT( refusal( mapOf( "cluster size cap = 0 a = 0 b = 0 t min = 0 t max = 1" ) ),
                 HasSubstr( ":\nclusterSizeCapE < 1" ) );
    EXPECT_THAT( refusal( mapOf( "cluster size cap = 1 a = 0 b = -1 t min = 0 t max = 1" ) ),
                 HasSubstr( ":\nbE < 0" ) );
    // The highest unfaded similarity, 1, plus the shift of 0.5 would exceed 1.
    EXPECT_THAT( refusal( mapOf( "cluster size cap = 1 a = 0.5 b = 0 t min = 0 t max = 1" ) ),
                 HasSubstr( ":\ntMaxE + aE > 1.0" ) );
    // At ten cues the shift would be -0.5, which takes a similarity of 0.25 below 0.
    EXPECT_THAT( refusal( mapOf( "cluster size cap = 10 a = 0 b = 0.5 t min = 0.25 t max = 1" ) ),
                 HasSubstr( "log10( double( clusterSizeCapE ) ) < 0.0" ) );
    const Faces faces( 1 );
    // A relator that was never read has not been checked, so the missing inner one shows only when
    // it is used.
    EXPECT_THAT( raised( [&] { vfr_SimMapClusterRelator().compareToCluster( faces, evc_IdCue(), faces.cues ); } ),
                 HasSubstr( "no object is referenced" ) );
}
