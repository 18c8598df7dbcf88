/*
 * Checks that epi_PosCorCnv brings two landmarks that lie one above the other onto one level, and
 * that the bright dots of the picture move with them.
 */
#include "epi_PosCorCnv.h"

#include "egp_testing.h"
#include "eim_ByteImage.h"
#include "eim_ImageInfo.h"
#include "epi_lib.h"

using egp_testing::graphAt;

using epi_PosCorCnvTest = ebs_testing::Library<epi_initLib>;

TEST_F( epi_PosCorCnvTest, TurnsAFaceUpright )
{
    epi_CommonDCR carrier;
    egp_SpatialGraph graph = graphAt( { { 20, 16, 0 }, { 20, 24, 0 } } );
    // A quarter turn about the centroid (20, 20) takes the nodes from y = 16 and 24 to x = 16 and
    // 24, both at y = 20.
    graph.principalMat.setRotationZ( M_PI / 2 );
    auto& image = carrier.set<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    image.size( 41, 41 );
    for( int32 y = 0; y < 41; ++y )
        std::fill_n( image.row( y ), 41, uint8( 0 ) );
    for( const int32 y : { 16, 24 } )
        image.row( y )[20] = 200;
    carrier.set( epi_MAIN_SPATIAL_GRAPH, graph );
    carrier.set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO );
    epi_PosCorCnv upright;
    carrier >> upright >> carrier;
    const auto& turned = carrier.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    EXPECT_NEAR( turned.rollAngle(), 0, 1e-6 );
    for( int32 i = 0; i < 2; ++i )
    {
        const ets_Float3DVec position = turned.node( i ).position;
        EXPECT_NEAR( position.y, 20, 1e-4 );
        // Resampling may dim a dot of 200, so anything above 150 passes.
        EXPECT_GT( carrier.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).row( 20 )[std::lround( position.x )], 150 );
    }
}
