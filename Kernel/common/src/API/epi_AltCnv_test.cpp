/*
 * Runs epi_AltCnv on a carrier and compares the mapped records with values worked out by hand. One
 * test fits a map between landmarks or points, the other leaves the reference out and uses a given
 * map alone.
 */
#include "epi_AltCnv.h"

#include "egp_testing.h"
#include "epi_converterTesting.h"

using namespace ebs_testing;
using egp_testing::graphAt;

using epi_AltCnvTest = epi_ConverterTest;

TEST_F( epi_AltCnvTest, BringsAFaceIntoTheReferencePose )
{
    const auto clusterOf = []( const egp_SpatialGraph& graphA ) { return graphA.cluster2D(); };
    // Turned by 90 degrees, half as large and moved.
    const egp_SpatialGraph face = graphAt( { { 100, 100, 0 }, { 140, 100, 0 }, { 100, 120, 0 } } );
    // The map is x' = 10 - (y - 100) / 2 and y' = 10 + (x - 100) / 2. It takes (140, 100) to (10,
    // 30) and (100, 120) to (0, 10).
    const egp_SpatialGraph reference = graphAt( { { 10, 10, 0 }, { 10, 30, 0 }, { 0, 10, 0 } } );
    // The first row is fitted as two graphs; the other three have a cluster on at least one side
    // and go through the cluster fit.
    const std::pair<ebs_ObjectPtr, ebs_ObjectPtr> rows[] = {
        { face.clone(), reference.clone() },
        { face.clone(), clusterOf( reference ).clone() },
        { clusterOf( face ).clone(), reference.clone() },
        { clusterOf( face ).clone(), clusterOf( reference ).clone() } };
    for( const auto& [source, destination] : rows )
    {
        carrier.set( epi_MAIN_SPATIAL_GRAPH, face );
        // fit() goes by the class of the record and not by its id, so a graph may stand here too.
        carrier.set( epi_TEMP_POI_CLUSTER, *source );
        epi_AltCnv align;
        align.fromString(
            ebs_String( "epi_AltCnv epi_AltCnv version = 1.00 src ref obj id = epi_TEMP_POI_CLUSTER dst "
                        "ref obj ref = " ) +
            written( *destination ).c_str() +
            " group bf = 0xFFFFFFFF alt type = ets_RIGID pre alt ref = NULL post alt ref = NULL eff alt "
            "id = epi_TEMP_ALT transform following objects: epi_MAIN_SPATIAL_GRAPH to epi_TEMP_SPATIAL_GRAPH "
            "epi_MAIN_BYTE_IMAGE to epi_TEMP_IMAGE epi_MAIN_IMAGE_INFO to epi_TEMP_IMAGE_INFO epi_USER1 to "
            "epi_USER2 end_of_list width = 40 height = 30" );
        carrier >> align >> carrier;
        const auto& aligned = carrier.record<egp_SpatialGraph>( epi_TEMP_SPATIAL_GRAPH );
        for( int32 i = 0; i < 3; ++i )
        {
            EXPECT_NEAR( aligned.node( i ).position.x, reference.node( i ).position.x, 1e-3 );
            EXPECT_NEAR( aligned.node( i ).position.y, reference.node( i ).position.y, 1e-3 );
        }
        EXPECT_EQ( carrier.record<eim_ByteImage>( epi_TEMP_IMAGE ).width(), 40 );
        // This is the box of the three reference nodes, as the list yields both a graph and image
        // information.
        EXPECT_TRUE( isNear( carrier.record<eim_ImageInfo>( epi_TEMP_IMAGE_INFO ).boundingBox, { 0, 10, 10, 30 } ) );
        EXPECT_NEAR( carrier.record<ets_Float3DAlt>( epi_TEMP_ALT ).mat.at[1][0], 0.5, 1e-5 );
    }
}

TEST_F( epi_AltCnvTest, TurnsTheBoxOfAFace )
{
    carrier.set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox = { 100, 100, 200, 150 };
    // Source and target are the same record, and the map is x' = 200 - y, y' = x. No graph is in
    // the list, so the box comes from the mapped corners: y from 100 to 150 gives x' from 100 down
    // to 50, and x from 100 to 200 becomes y'.
    auto turn = configured<epi_AltCnv>(
        { { "pre alt ref =", " " + written( ets_Float2DAlt( { 200, 0 }, { 0, -1, 1, 0 } ) ) },
          { "transform following objects:", "\nepi_MAIN_IMAGE_INFO to epi_MAIN_IMAGE_INFO" } } );
    carrier >> turn >> carrier;
    EXPECT_TRUE( isNear( carrier.record<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox, { 50, 100, 100, 200 } ) );
}
