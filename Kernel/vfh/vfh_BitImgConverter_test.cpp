/*
 * Converts a synthetic photo whose own landmarks serve as the reference graph, so that each way of
 * warping should give back nearly the plain section of the photo. The bits are compared with a cue
 * made straight from that section, and the stored graph with the shifted landmarks. A second test
 * reads older texts of the converter.
 */
#include "vfh_BitImgConverter.h"

#include "vfh_BitImgCue.h"
#include "vfh_lib.h"
#include "vfh_testing.h"

using namespace ebs_testing;
using namespace vfh_testing;
using namespace vfr_testing;
using testing::HasSubstr;

using vfh_BitImgConverterTest = Library<vfh_initLib>;

TEST_F( vfh_BitImgConverterTest, CutsTheFaceOutBetweenTwoLandmarks )
{
    // Two corners beside the landmarks of the face, 64 x 80 pixels apart.
    const Photo shot = photo( anna, { { 120, 90 }, 25, 0, 1 } );
    egp_SpatialGraph model = shot.landmarks;
    for( const auto& [id, position] : { std::pair( 7, ets_Float3DVec( 88, 70, 0 ) ), { 8, { 152, 150, 0 } } } )
    {
        // The new nodes come after those of the face, so node 0 is still a landmark of the face
        // below.
        egp_SpatialNode& node = model.addNode();
        node.id = id;
        node.position = position;
    }
    vfh_BitImgCue expected;
    eim_ByteImage section;
    section.copy( shot.image, { 88, 70, 152, 150 } );
    // The radius has to be the 5 that the converter gets, or else the bits would differ even with
    // the same pixels.
    expected.create( section, 5 );

    const auto convert = [&]( const char* warpImageA, const char* warpGraphA, const char* idA )
    {
        auto converter = moduleWith<vfh_BitImgConverter>( { { "ref graph", written( model ) },
                                                            { "eye distance", "50.0001" },
                                                            { "warp image", warpImageA },
                                                            { "warp graph", warpGraphA },
                                                            { "ulc id", "7" },
                                                            { "llc id", idA },
                                                            { "filter radius", "5" } } );
        return cueOf<vfh_BitImgCue>( shot, converter );
    };
    for( const auto& [warpImage, warpGraph] :
         { std::pair( "false", "false" ), { "false", "true" }, { "true", "true" } } )
    {
        const vfh_BitImgCue cue = convert( warpImage, warpGraph, "8" );
        ASSERT_EQ( cue.width(), 64 );
        ASSERT_EQ( cue.image().height(), 80 );
        int32 differing = 0;
        // Sixteen patches of 16 x 16 cover the upper 64 rows, 4096 bits in all. Warping may change
        // some of them: 4096 / 50 is 81, so up to 80 may differ.
        for( int32 y = 0; y < 64; y += 16 )
            for( int32 x = 0; x < 64; x += 16 )
            {
                uint32 patch[8];
                expected.getPatch16( x, y, patch );
                differing += int32( cue.err16( x, y, patch ) );
            }
        EXPECT_LT( differing, 64 * 64 / 50 ) << warpImage << warpGraph;
        const auto& graph = cue.refGraph.object<egp_SpatialGraph>();
        // The landmark at 95, 90 moves along when the corner 88, 70 becomes the origin, and ends
        // at 7, 20.
        EXPECT_NEAR( graph.node( 0 ).position.x, 95 - 88, 0.01 );
        EXPECT_NEAR( graph.node( 0 ).position.y, 90 - 70, 0.01 );
    }
    EXPECT_THAT( raised( [&] { convert( "true", "true", "9" ); } ), HasSubstr( "no node with id 9" ) );
    // With the same node at both corners the section is empty, which is refused before anything is
    // warped.
    EXPECT_THAT( raised( [&] { convert( "true", "true", "7" ); } ), HasSubstr( "width (0) < 1" ) );
}

TEST_F( vfh_BitImgConverterTest, OlderModelsTookAnyFace )
{
    // Writing always gives the current version, so the texts can only be equal if the fields that
    // were taken out come back with their defaults.
    const std::string text = written( vfh_BitImgConverter() );
    EXPECT_EQ( written( *objectOf( olderText( text, "1.02", "1.01", { "min confidence" } ) ).get() ), text );
    EXPECT_EQ(
        written( *objectOf( olderText( text, "1.02", "1.00", { "min confidence", "min eye distance" } ) ).get() ),
        text );
}
