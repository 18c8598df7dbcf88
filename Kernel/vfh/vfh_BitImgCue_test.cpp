/*
 * Checks the bits of a cue against plain sums over the square of each pixel, and the searches
 * against a loop over all places of the window. Patches are also compared with the words they are
 * cut from, once on a word boundary and once across it. The pictures for the searches repeat
 * themselves, so that ties occur and the order of the places matters.
 */
#include "vfh_BitImgCue.h"

#include "eim_testing.h"
#include "vfh_BitSearch.h"
#include "vfh_lib.h"

using namespace ebs_testing;
using testing::ElementsAre;
using testing::HasSubstr;

using vfh_BitImgCueTest = Library<vfh_initLib>;

// Repeats every 24 pixels, so that patches fit best at several places.
static vfh_BitImgCue stripes( int32 widthA, int32 heightA )
{
    const auto grey = []( int32 xA, int32 yA ) { return 37 * ( xA % 24 ) + 59 * ( yA % 24 ) * ( xA % 24 ); };
    vfh_BitImgCue cue;
    cue.create( eim_testing::picture( widthA, heightA, grey ), 2 );
    return cue;
}

TEST_F( vfh_BitImgCueTest, SetsWhatIsBrighterThanAround )
{
    const eim_ByteImage image = eim_testing::picture( 37, 9 );
    // Radius 0 compares each pixel with itself and sets nothing; 2047, the largest allowed, takes
    // in the whole picture from everywhere. The width of 37 leaves the second word partly used.
    for( const int32 radius : { 0, 1, 4, 2047 } )
    {
        vfh_BitImgCue cue;
        cue.create( image, radius );
        ASSERT_EQ( cue.image().width(), 2 );
        for( int32 y = 0; y < 9; ++y )
            for( int32 x = 0; x < 37; ++x )
            {
                int64 sum = 0;
                for( int32 y1 = std::max( y - radius, 0 ); y1 < std::min( y + radius + 1, 9 ); ++y1 )
                    for( int32 x1 = std::max( x - radius, 0 ); x1 < std::min( x + radius + 1, 37 ); ++x1 )
                        sum += image.row( y1 )[x1];
                const int64 side = 2 * radius + 1;
                EXPECT_EQ( cue.image().row( y )[x / 32] >> x % 32 & 1, side * side * image.row( y )[x] > sum )
                    << radius << ": " << x << ", " << y;
            }
    }
    EXPECT_THAT( raised( [&] { vfh_BitImgCue().create( image, -1 ); } ), HasSubstr( "radiusA (-1) is out of range" ) );
}

TEST_F( vfh_BitImgCueTest, PatchesLieWithinTheImage )
{
    const vfh_BitImgCue cue = stripes( 64, 40 );
    uint32 patch[32];
    // Column 32 is the start of word 1, and patch row 3 is image row 8 + 3 = 11.
    cue.getPatch32( 32, 8, patch );
    EXPECT_EQ( patch[3], uint32( cue.image().row( 11 )[1] ) );
    cue.getPatch32( 5, 8, patch );
    EXPECT_EQ( patch[3], uint32( cue.image().row( 11 )[0] ) >> 5 | uint32( cue.image().row( 11 )[1] ) << 27 );
    cue.getPatch16( 48, 24, patch );
    // Word 7 holds rows 24 + 14 = 38 and 39. Columns 48 to 63 are the upper half of word 1, which
    // moves down for the even row and stays in place for the odd one.
    EXPECT_EQ( patch[7],
               uint32( cue.image().row( 38 )[1] ) >> 16 | ( uint32( cue.image().row( 39 )[1] ) & 0xFFFF0000 ) );
    EXPECT_EQ( cue.err16( 48, 24, patch ), 0u );

    // The last row that fits is 40 - 32 = 8 and the last column 64 - 32 = 32. Both are exceeded
    // here, and y is reported because it is checked first.
    EXPECT_THAT( raised( [&] { cue.getPatch32( 33, 9, patch ); } ),
                 HasSubstr( "getPatch32( int32 xA, int32 yA, uint32* arrA ) const:yA (9) is out of range" ) );
    EXPECT_THAT( raised( [&] { cue.err32( 33, 8, patch ); } ),
                 HasSubstr( "err32( int32 xA, int32 yA, const uint32* patchA ) const:xA (33) is out of range" ) );
    EXPECT_THAT( raised( [&] { cue.getPatch16( 49, 0, patch ); } ), HasSubstr( "xA (49) is out of range" ) );
    // A new cue has no rows at all, so even 0, 0 is outside.
    EXPECT_THAT( raised( [&] { vfh_BitImgCue().getPatch16( 0, 0, patch ); } ), HasSubstr( "yA (0) is out of range" ) );
}

TEST_F( vfh_BitImgCueTest, SearchesFindTheFirstOfTheBestPlaces )
{
    const vfh_BitImgCue cue = stripes( 128, 100 );
    uint32 patch[32];
    cue.getPatch32( 30, 28, patch );
    // Flips bits 8 and 16, so the patch differs by 2 bits from the place it was taken from.
    patch[7] ^= 0x10100; // nowhere without a difference
    const auto window = []( int32 xA, int32 yA, int32 dxA, int32 dyA )
    { return ets_IntRect( xA, yA, xA + dxA, yA + dyA ); };
    for( const ets_IntRect& places : { window( 0, 0, 65, 65 ), window( 31, 3, 1, 1 ), window( 7, 5, 50, 8 ),
                                       window( 29, 20, 60, 48 ), window( 60, 50, 96, 96 ) } )
    {
        uint32 error = ~0u;
        ets_Int2DVec best( -1, -1 );
        // Like the search, this leaves out the last place that would fit: the window from 60, 50
        // ends before 96, 68. Only a smaller error replaces the best one, so the first of equal
        // places stays.
        for( int32 y = places.vecMin.y; y < std::min( places.vecMax.y, 100 - 32 ); ++y )
            for( int32 x = places.vecMin.x; x < std::min( places.vecMax.x, 128 - 32 ); ++x )
                if( cue.err32( x, y, patch ) < error )
                {
                    error = cue.err32( x, y, patch );
                    best = { x, y };
                }
        int32 x = -1, y = -1;
        EXPECT_EQ( cue.search32( places.vecMin.x, places.vecMin.y, places.width(), places.height(), patch, x, y ),
                   error );
        EXPECT_THAT( std::vector( { x, y } ), ElementsAre( best.x, best.y ) );
    }

    cue.getPatch16( 30, 28, patch );
    int32 x = -1, y = -1;
    EXPECT_EQ( cue.search16( 7, 5, 96, 96, patch, x, y ), 0u );
    EXPECT_THAT( std::vector( { x, y } ), ElementsAre( 30, 28 ) ) << "6, 4 lies before the window";
    // The end for x is 128 - 16 = 112, which leaves the window empty; x and y keep what the search
    // before has put there.
    EXPECT_EQ( cue.search16( 112, 0, 96, 96, patch, x, y ), ~0u );
    EXPECT_THAT( std::vector( { x, y } ), ElementsAre( 30, 28 ) ) << "there is no place";

    cue.getPatch32( 30, 28, patch );
    ets_Int2DVec best;
    // The patch also fits 24 pixels to the left, at x = 6, but 24 rows up, at y = 4, is before the
    // window.
    EXPECT_EQ( vfh_searchBits( cue.image(), { 0, 5, 65, 69 }, 32, patch, vfh_COLUMNS, best ), 0u );
    EXPECT_THAT( std::vector( { best.x, best.y } ), ElementsAre( 6, 28 ) );
}
