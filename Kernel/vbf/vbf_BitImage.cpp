/*
 * Packs a grey image into bits, 32 rows to a word, and hands out their columns for patches at any
 * row. create() has to run first: it pads the pixels, sums them into a table, and compares two
 * square means at each pixel. Afterwards patch() serves places that share a row and a region from
 * rowE, and has createRow() refill it through columnWords() when either changes.
 */
#include "vbf_BitImage.h"

#include "eim_Scaling.h"
#include "ert_Clones.h"
#include "vbf_Feature.h"

static int32 boxSide( int32 radiusA )
{
    return 2 * radiusA + 1;
}

bool vbf_BitImage::holdsBox( int32 widthA, int32 heightA, const vbf_BitParam& bitParamA )
{
    // The shorter side must exceed 2 * outerRadius + 1: with radius 3, 8 pixels pass and 7 fail,
    // as 3.0 > 3 is false. In double a huge radius cannot overflow here.
    return ( std::min( widthA, heightA ) - 1 ) / 2.0 > bitParamA.outerRadius;
}

// The sums over a square that moves along a row: its rows in the table of sums.
struct Squares
{
    uint32 at( int32 xA ) const { return top[xA] - top[xA + side] - bottom[xA] + bottom[xA + side]; }

    const uint32 *top, *bottom;
    int32 side;
};

ERT_CLONES static void setBits( Squares innerA, Squares outerA, int32 shiftA, int32 countA, uint32* __restrict wordsA )
{
    const uint32 innerArea = innerA.side * innerA.side, outerArea = outerA.side * outerA.side;
    // Multiplying crosswise compares the means without division. The test is strict, so a flat
    // area gives 0. Other rows share the word, hence the |= into words that create() has cleared.
    for( int32 x = 0; x < countA; ++x )
        wordsA[x] |= uint32( outerArea * innerA.at( x ) > innerArea * outerA.at( x ) ) << shiftA;
}

void vbf_BitImage::create( const eim_ByteImage& imageA, int32 borderWidthA, int32 borderHeightA,
                           const vbf_BitParam& bitParamA, const char* functionA )
{
    const int32 outer = bitParamA.outerRadius, inner = bitParamA.innerRadius;
    const int32 width = imageA.width() - 2 * borderWidthA, height = imageA.height() - 2 * borderHeightA;
    if( outer <= inner || inner < 0 )
        ert_raiseError( "%s:\n outer radius <= inner radius", functionA );
    if( !holdsBox( width, height, bitParamA ) )
        ert_raiseError( "%s:\n scaled image is too small", functionA );

    // A margin of zeros as wide as the outer radius lets the squares reach past the edge without
    // range tests.
    pixelsE.size( width + 2 * outer, height + 2 * outer );
    pixelsE.fill( 0 );
    for( int32 y = 0; y < height; ++y )
        std::copy_n( imageA.row( borderHeightA + y ) + borderWidthA, width, pixelsE.row( outer + y ) + outer );
    eim_integrate( pixelsE, sumsE );

    wordsE.size( imageA.width(), ( imageA.height() + 31 ) / 32 );
    wordsE.fill( 0 );
    // Forgets the row kept from the image before, which patch() would otherwise return for an
    // equal place and region.
    rowYE = -1;
    const auto squares = [this]( int32 yA, int32 marginA, int32 sideA )
    {
        // The margin centres the inner square in the outer one: radii 5 and 1 give margin 4 and
        // side 3, so columns 4 to 6 of 0 to 10.
        const auto row = [&]( int32 rowA ) { return reinterpret_cast<const uint32*>( sumsE.row( rowA ) ) + marginA; };
        return Squares{ row( yA + marginA ), row( yA + marginA + sideA ), sideA };
    };
    for( int32 y = 0; y < height; ++y )
    {
        const int32 bitRow = borderHeightA + y;
        setBits( squares( y, outer - inner, boxSide( inner ) ), squares( y, 0, boxSide( outer ) ), bitRow % 32, width,
                 reinterpret_cast<uint32*>( wordsE.row( bitRow / 32 ) ) + borderWidthA );
    }
}

void vbf_BitImage::createRow( const vde_PatchWalk& walkA )
{
    const ets_IntRect& region = walkA.region();
    rowE.assign( size_t( region.width() + walkA.patchWidth() ), 0 ); // a region may be narrower than a patch
    rowYE = walkA.place().y;
    rowStartE = region.vecMin.x;
    rowEndE = region.vecMax.x;
    columnWords( rowStartE, rowYE, region.width(), rowE.data() );
}

void vbf_BitImage::columnWords( int32 xA, int32 yA, int32 countA, uint32* wordsA ) const
{
    const int32 shift = yA % 32, strip = yA / 32;
    const auto words = [&]( int32 stripA ) { return reinterpret_cast<const uint32*>( wordsE.row( stripA ) ) + xA; };
    const uint32* const upper = words( strip );
    // Shifting a word by 32 is undefined, so shift 0 goes here, as does the last strip, which has
    // none below. Otherwise two strips are joined: for row 37, shift 5 takes rows 37 to 63 from
    // the upper one and 64 to 68 from the lower.
    if( shift == 0 || strip + 1 == wordsE.height() )
        for( int32 i = 0; i < countA; ++i )
            wordsA[i] = upper[i] >> shift;
    else
    {
        const uint32* const lower = words( strip + 1 );
        for( int32 i = 0; i < countA; ++i )
            wordsA[i] = upper[i] >> shift | lower[i] << ( 32 - shift );
    }
}
