#include "epi_SpcGrpCnv.h"

#include "egp_testing.h"
#include "epi_converterTesting.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using egp_testing::graphAt;
using testing::HasSubstr;

using epi_SpcGrpCnvTest = epi_ConverterTest;

TEST_F( epi_SpcGrpCnvTest, TurnsLandmarksIntoThoseOfAnotherLayout )
{
    // A face of width 2 whose mouth lies below the eyes, and the same with a nose in place of the mouth.
    const egp_SpatialGraph from = graphAt( { { 0, 0, 0 }, { 2, 0, 0 }, { 1, 2, 0 } } );
    const egp_SpatialGraph model =
        egp_testing::graphOf( { { 10, { 0, 0, 0 } }, { 11, { 2, 0, 0 } }, { 12, { 1, 1, 0 } } } );
    egp_SpatialGraph seen = graphAt( { { 100, 50, 0 }, { 120, 50, 0 }, { 110, 70, 0 } } );
    seen.principalMat = { 0, -1, 0, 1, 0, 0, 0, 0, 1 };
    carrier.set( epi_MAIN_SPATIAL_GRAPH, seen );

    epi_SpcGrpCnv module;
    read( module, "epi_SpcGrpCnv epi_Module version = 2.01 module id = 0 process approved only = 0 epi_SpcGrpCnv "
                  "version = 2.00 in spatial graph id = epi_MAIN_SPATIAL_GRAPH out spatial graph id = "
                  "epi_MAIN_SPATIAL_GRAPH out image info id = epi_MAIN_IMAGE_INFO input reference graph data: " +
                      written( from ) + " output graph data: " + written( model ) );
    EXPECT_THAT( written( module ), HasSubstr( "2.01\n" ) );
    epi_CommonDCR result;
    carrier >> module >> result;
    const auto& graph = result.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    ASSERT_EQ( graph.nodeCount(), 3 );
    EXPECT_EQ( graph.node( 2 ).id, 12 );
    EXPECT_NEAR( graph.node( 2 ).position.x, 110, 1e-3 );
    EXPECT_NEAR( graph.node( 2 ).position.y, 60, 1e-3 );
    EXPECT_EQ( graph.principalMat.at[1][0], 1 );
    const auto& info = result.record<eim_ImageInfo>( epi_MAIN_IMAGE_INFO );
    EXPECT_TRUE( isNear( info.boundingBox, { 100, 50, 120, 60 } ) );
    EXPECT_EQ( info.boundingPolygon.size(), 3 );

    carrier.remove( epi_MAIN_IMAGE_INFO );
    carrier >> module >> result;
    EXPECT_FALSE( result.contains( epi_MAIN_IMAGE_INFO ) );
    epi_SpcGrpCnv empty;
    EXPECT_THAT( raised( [&] { carrier >> empty; } ), HasSubstr( "no input reference graph" ) );
}
