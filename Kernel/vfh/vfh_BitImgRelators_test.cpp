/*
 * Checks the coherence on small grids of displacements worked out by hand, and then both relators
 * on sections of one endless picture. As the grey of a pixel depends only on its place in that
 * picture, shifting the section moves all patches by a known amount, and distant sections have
 * nothing in common. Full agreement is never 1, because two patches of a group don't count.
 */
#include "vfh_BitImgRelators.h"

#include "egp_testing.h"
#include "eim_testing.h"
#include "vfh_BitImgCue.h"
#include "vfh_lib.h"

using namespace ebs_testing;
using testing::HasSubstr;

using vfh_BitImgRelatorsTest = Library<vfh_initLib>;

// A part of a picture whose patches are all different.
static vfh_BitImgCue cueAt( int32 xA, int32 yA, int32 widthA, int32 heightA )
{
    eim_ByteImage image( widthA, heightA );
    for( int32 y = 0; y < heightA; ++y )
        for( int32 x = 0; x < widthA; ++x )
        {
            // The number differs for each place as long as y + yA stays below 1000; the
            // multiplications and the shift scatter it, and the top 8 bits become the grey.
            const uint32 place = uint32( ( x + xA ) * 1000 + y + yA ) * 0x9E3779B1u;
            image.row( y )[x] = uint8( ( place ^ place >> 15 ) * 0x85EBCA77u >> 24 );
        }
    vfh_BitImgCue cue;
    // Within 3 pixels of the border the bits also depend on the pixels missing outside, so two
    // sections may differ a little there.
    cue.create( image, 3 );
    return cue;
}

static float rigidSim( const std::string& gridA, const vfh_BitImgCue& cue1A, const vfh_BitImgCue& cue2A )
{
    vfh_BitImgRigid32Relator relator;
    read( relator, "vfh_BitImgRigid32Relator 1.01 " + gridA );
    return relator.sim( cue1A, cue2A );
}

TEST_F( vfh_BitImgRelatorsTest, GroupsOfPatchesMoveTogether )
{
    // The first four are at least 9 apart, too far for any maxDev used here; only nearA is close
    // to a, at a distance of about 1.4.
    const ets_Int2DVec a( 0, 0 ), b( 9, 0 ), c( 0, 9 ), d( 9, 9 ), nearA( 1, 1 );
    struct Row
    {
        std::vector<ets_Int2DVec> displacements;
        int32 cols;
        int32 maxDev;
        float sim;
    };
    // In the row with two groups that meet, the a's surround the b's on three sides and are joined
    // through the last row: 7 - 2 = 5 of 9 count, and the two b's add nothing.
    const Row rows[] = {
        { { a, a, a, a, a, a }, 3, 1, 4 / 6.0f },
        { { a, a, a, a, a, a }, 3, 0, 0 },
        { { a, b, c, b, c, d }, 3, 1, 0 },                 // alone
        { { a, a, b, c, c, b }, 3, 1, 0 },                 // in pairs
        { { a, a, a, b, b, b }, 3, 1, 2 / 6.0f },          // in rows
        { { a, b, a, b, a, b }, 2, 1, 2 / 6.0f },          // in columns
        { { a, b, a, a, b, a, a, a, a }, 3, 1, 5 / 9.0f }, // two groups that meet
        { { a, nearA, a, a }, 4, 1, 0 },
        { { a, nearA, a, a }, 4, 2, 0.5f },
        { {}, 0, 1, 0 },
    };
    for( const Row& row : rows )
        EXPECT_EQ( vfh_coherence( row.displacements, row.cols, row.maxDev ), row.sim );
}

TEST_F( vfh_BitImgRelatorsTest, PatchesOfAGridAreFoundWhereTheyMovedTo )
{
    const vfh_BitImgCue cue = cueAt( 40, 40, 160, 160 );
    const std::string grid = "xb = 1 yb = 1 cols = 3 rows = 3 max dev = 1 symmetric = ";
    // The sections start at other places than 40, 40, so the patches move by 0, 0, by 32, -32,
    // which is the very edge of the search, and by -13, 19. All nine move alike, which gives 9 - 2
    // = 7.
    for( const auto& [x, y] : { std::pair( 40, 40 ), { 8, 72 }, { 53, 21 } } )
        EXPECT_FLOAT_EQ( rigidSim( grid + "false", cue, cueAt( x, y, 160, 160 ) ), 7 / 9.0f );
    EXPECT_EQ( rigidSim( grid + "false", cue, cueAt( 500, 500, 160, 160 ) ), 0 );

    // Half of it moved by 20: it comes from beyond the grid, and the other way it goes there.
    const vfh_BitImgCue left = cueAt( 0, 40, 160, 160 );
    // The two ways are measured rather than given, so the mean is checked whatever they are.
    const float there = rigidSim( grid + "false", cue, left ), back = rigidSim( grid + "false", left, cue );
    EXPECT_FLOAT_EQ( rigidSim( grid + "true", cue, left ), ( there + back ) / 2 );

    const auto refusal = [&]( const std::string& gridA, const vfh_BitImgCue& otherA )
    { return raised( [&] { rigidSim( gridA + " max dev = 1 symmetric = false", cue, otherA ); } ); };
    // 160 pixels make 5 words, of which one on each side is left for the search. With xb = 1 that
    // allows 3 columns, and the 4 below are one too many.
    EXPECT_THAT( refusal( "xb = 0 yb = 1 cols = 1 rows = 1", cue ), HasSubstr( "xb = 0, cols = 1, width = 5" ) );
    EXPECT_THAT( refusal( "xb = 1 yb = 1 cols = 4 rows = 1", cue ), HasSubstr( "xb = 1, cols = 4, width = 5" ) );
    // Adding to the largest int32 would overflow, so this only works if the sum is formed in
    // int64.
    EXPECT_THAT( refusal( "xb = 2147483647 yb = 1 cols = 1 rows = 1", cue ), HasSubstr( "does not fit" ) );
    EXPECT_THAT( refusal( "xb = 1 yb = 1 cols = 3 rows = 4", cue ), HasSubstr( "yb = 1, rows = 4, height = 160" ) );
    EXPECT_THAT( refusal( "xb = 1 yb = 1 cols = 1 rows = 1", cueAt( 0, 0, 320, 80 ) ),
                 HasSubstr( "cues have different size" ) );
    EXPECT_THAT( raised( [&] { vfh_BitImgRigid32Relator().sim( cue, evc_Cue() ); } ),
                 HasSubstr( "cues must be vfh_BitImgCue" ) );
}

TEST_F( vfh_BitImgRelatorsTest, PatchesAroundLandmarksFollowTheFace )
{
    // The model is half as large as the face.
    std::vector<ets_Float3DVec> model, face;
    // Nodes in 4 columns and 3 rows. On the face they are 40 pixels apart, from 60 to 180 and from
    // 60 to 140, far enough from the border that no center is pushed inwards.
    for( int32 i = 0; i < 12; ++i )
    {
        const ets_Float3DVec place( float( i % 4 * 20 ), float( i / 4 * 20 ), 0 );
        model.push_back( place );
        face.emplace_back( 2 * place.x + 60, 2 * place.y + 60, 0.0f );
    }
    vfh_BitImgCue cue = cueAt( 40, 40, 240, 200 );
    cue.refGraph = egp_testing::graphAt( face );
    const auto sim = [&]( const std::string& patchesA, int32 colsA, const vfh_BitImgCue& otherA )
    {
        vfh_BitImgRelator relator;
        read( relator, "vfh_BitImgRelator 1.00 " + patchesA +
                           " max dev = 1 ref graph = " + written( egp_testing::graphAt( model ) ) +
                           " patch bit = -1 cols = " + std::to_string( colsA ) );
        return relator.sim( cue, otherA );
    };
    for( const char* const patches : { "patch width = 32 search width = 64", "patch width = 16 search width = 40" } )
    {
        EXPECT_FLOAT_EQ( sim( patches, 4, cue ), 10 / 12.0f );
        // Each patch moves by -12, 9, within the range of 20 that the narrower search has; one
        // group of 12 gives 10 / 12.
        EXPECT_FLOAT_EQ( sim( patches, 4, cueAt( 52, 31, 240, 200 ) ), 10 / 12.0f );
        // Below 0.2 at most 2 of the 12 patches may count, so chance neighbours are tolerated.
        EXPECT_LT( sim( patches, 4, cueAt( 500, 500, 240, 200 ) ), 0.2f );
        // 12 nodes don't fill rows of 5.
        EXPECT_THAT( raised( [&] { sim( patches, 5, cue ); } ), HasSubstr( ":\ncols, rows mismatch" ) );
        EXPECT_THAT( raised( [&] { sim( patches, 0, cue ); } ), HasSubstr( ":\ncols, rows mismatch" ) );
    }
    EXPECT_THAT( raised( [&] { sim( "patch width = 24 search width = 64", 4, cue ); } ),
                 HasSubstr( ":\npatch width 24 is not supported" ) );
    // The lambda refers to the cue itself, so the next call sees it without its landmarks.
    cue.refGraph.release();
    EXPECT_THAT( raised( [&] { sim( "patch width = 32 search width = 64", 4, cue ); } ),
                 HasSubstr( "no object is referenced" ) );
}
