/*
 * Crops the fixture's image under various settings and checks the section recorded in
 * epi_MAIN_ROI, the size of the result and the coordinates moved along with it. The default case
 * starts from a box of 100 to 200 in both directions, whose section is 79 to 221. The other tests
 * cover points with radii, the errors raised when falling back is not allowed, and a section that
 * reaches beyond the image.
 */
#include "epi_CrpRszCnv.h"

#include "egp_SpatialGraph.h"
#include "epi_converterTesting.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using epi_CrpRszCnvTest = epi_ConverterTest;

TEST_F( epi_CrpRszCnvTest, CutsOutTheFaceWithItsSurroundings )
{
    egp_SpatialGraph& graph = carrier.set<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    graph.addNode().position = { 150, 150, 0 };
    const std::map<std::string, std::string> empty = { { "section type =", "epi_GRAPH_BOUNDING_BOX" } };
    // The sections are in pixels of the input. "crop only" takes 64 pixels to each side of 150, so
    // 86 to 214. A source size of 0.25 gives 80 by 60, which the locked aspect ratio widens to 80
    // by 80, so 110 to 190.
    const struct
    {
        std::map<std::string, std::string> settings;
        ets_FloatRect section;
    } rows[] = {
        { {}, { 79, 79, 221, 221 } }, // 100 / 0.7 about the centre
        { { { "crop only =", "true" } }, { 86, 86, 214, 214 } },
        { { { "\nheight =", "64" } }, { 7, 79, 293, 221 } }, // as wide as the result
        { { { "src width =", "0.25" }, { "src height =", "0.25" }, { "object size ratio =", "1" } },
          { 110, 110, 190, 190 } },
        { empty, { 79, 79, 221, 221 } }, // one landmark has no size: as the image information says
        { { { "section type =", "epi_WHOLE_IMAGE" }, { "lock aspect ratio =", "false" } }, { 0, 0, 320, 240 } } };
    for( const auto& row : rows )
    {
        // Each row works on a fresh copy, since the crop replaces the image and its information.
        epi_CommonDCR copy;
        copy.copy( carrier );
        auto crop = configured<epi_CrpRszCnv>( row.settings );
        copy >> crop >> copy;
        const ets_FloatRect& section = copy.record<ets_FloatRectObj>( epi_MAIN_ROI ).rect;
        EXPECT_TRUE( isNear( section, row.section ) ) << written( section );
        const auto& image = copy.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
        EXPECT_EQ( image.width(), 128 );

        // Works out the expected coordinates from the recorded section: for the whole image the
        // scales are 128 / 320 = 0.4 and 128 / 240 = 0.53, so the box spans 40 to 80 across and
        // 53.3 to 106.7 down.
        const float xScale = 128 / section.width(), yScale = image.height() / section.height();
        const ets_Float2DVec corner = section.vecMin;
        const ets_FloatRect box( ( 100 - corner.x ) * xScale, ( 100 - corner.y ) * yScale, ( 200 - corner.x ) * xScale,
                                 ( 200 - corner.y ) * yScale );
        EXPECT_TRUE( isNear( copy.record<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox, box ) );
        const ets_Float3DVec node = copy.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ).node( 0 ).position;
        EXPECT_NEAR( node.x, ( 150 - corner.x ) * xScale, 0.01 );
        EXPECT_NEAR( node.y, ( 150 - corner.y ) * yScale, 0.01 );
    }
}

TEST_F( epi_CrpRszCnvTest, CropTakesPointsAlongWithTheirRadii )
{
    auto& balls = carrier.set<ege_BallCluster2D>( epi_MAIN_POI_CLUSTER );
    balls.append( { 150, 150 } );
    // Half the width of the section of 142 pixels, so it must become half of the result: 71 * 128
    // / 142 = 64.
    balls.radiusArr[0] = 71;
    auto crop = configured<epi_CrpRszCnv>(
        { { "in poi cluster id =", "epi_MAIN_POI_CLUSTER" }, { "out poi cluster id =", "epi_MAIN_POI_CLUSTER" } } );
    carrier >> crop >> carrier;
    const auto& seen = carrier.record<ege_BallCluster2D>( epi_MAIN_POI_CLUSTER );
    EXPECT_NEAR( seen[0].x, 64, 0.1 );
    EXPECT_NEAR( seen.radiusArr[0], 64, 0.1 );
}

TEST_F( epi_CrpRszCnvTest, CropRefusesWhatItCannotFind )
{
    const struct
    {
        const char *section, *message;
    } rows[] = { { "epi_GRAPH_BOUNDING_BOX", "input graph 'epi_MAIN_SPATIAL_GRAPH' not found" },
                 { "epi_POI_BOUNDING_BOX", "input poi cluster 'epi_UNUSED' not found" },
                 { "epi_BOUNDING_BOX", "bounding box of image info is zero" },
                 { "epi_BOUNDING_POLYGON", "unhandled image section type 'epi_BOUNDING_POLYGON'" } };
    // An empty box, so that the image information fails as a source too.
    carrier.set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox = ets_FloatRect();
    for( const auto& row : rows )
    {
        // epi_ENFORCE turns the fallback off, so each section type reports its own failure instead
        // of passing to the next.
        auto crop =
            configured<epi_CrpRszCnv>( { { "action type =", "epi_ENFORCE" }, { "section type =", row.section } } );
        EXPECT_THAT( raised( [&] { carrier >> crop; } ), HasSubstr( row.message ) );
    }
    // About 1.4 million pixels a side once the surroundings are added, far above the limit of 2^28
    // in all.
    carrier.set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox = { 0, 0, 1e6f, 1e6f };
    epi_CrpRszCnv crop;
    EXPECT_THAT( raised( [&] { carrier >> crop; } ), HasSubstr( "too large" ) );
}

TEST_F( epi_CrpRszCnvTest, CropTonesDownWhatLiesOutsideTheImage )
{
    auto& image = carrier.set<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    // Only the top row is bright, so any brightness above the image in the result would come from
    // that row being continued.
    for( int32 y = 0; y < 240; ++y )
        std::fill_n( image.row( y ), 320, y == 0 ? 255 : 0 );
    // Centred on row 0, the section runs from row -71 to 71, and the upper half of the result lies
    // outside the image.
    carrier.set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox = { 100, -50, 200, 50 };
    epi_CrpRszCnv crop;
    carrier >> crop >> carrier;
    const auto& result = carrier.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    EXPECT_LT( result.row( 0 )[64], 255 ); // else the border goes on
}
