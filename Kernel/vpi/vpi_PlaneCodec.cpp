/*
 * Turns a picture of single bytes into a stream of quantised 8 x 8 cosine blocks and back, and
 * packs that stream with Huffman codes. Encoding runs from putPlane through forEachBlock to
 * encodeBlock, which gathers, transforms and quantises the pixels; getPlane takes the same walk
 * with decodeBlock. Both walks carry the decoded dc from block to block, so encoder and decoder
 * have to visit the blocks in the same order and with the same parameters, which the stream does
 * not hold. A picture of two channels becomes two such planes that are packed together.
 */
#include "vpi_PlaneCodec.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "eim_ByteImage.h"
#include "eim_UVByteImage.h"
#include "ert_Clones.h"
#include "vpi_dct.h"
#include "vpi_Ellipse.h"
#include "vpi_huffman.h"
#include "vpi_offsetInt32.h"

#include <cstring>
#include <limits>

// A plane is its width, its height and a record for each block. Coefficients are moved by 0x8080, so that both bytes of
// a small one are 128. A record tells how many high and how many low bytes it holds, as 128 + the one and 128 - the
// other, and leaves out the bytes of 128 that end the scan; each kind begins with the highest frequency.

static constexpr int32 side = 8;
static constexpr int32 area = side * side;
static constexpr int32 neutral = 128;
// Width and then height as int32, in the byte order of the machine, since memcpy moves them.
static constexpr int32 headerSize = 8;
// Two counts and all 64 bytes of both kinds, 130 in total; buffers are sized by this before a
// block is written.
static constexpr int32 longestRecord = 2 + 2 * area;

// Where the coefficients lie, from low frequencies to high ones.
static constexpr uint8 scan[area] = { 0,  1,  8,  16, 9,  2,  3,  10, 17, 24, 32, 25, 18, 11, 4,  5,
                                      12, 19, 26, 33, 40, 48, 41, 34, 27, 20, 13, 6,  7,  14, 21, 28,
                                      35, 42, 49, 56, 57, 50, 43, 36, 29, 22, 15, 23, 30, 37, 44, 51,
                                      58, 59, 52, 45, 38, 31, 39, 46, 53, 60, 61, 54, 47, 55, 62, 63 };

// Shared by the ways to decode, so the message names vpi_decodePlane whichever of them was called.
// Callers go on as if the check had passed, so it must not return.
[[noreturn]] static void refuse()
{
    ert_raiseError( "%s:\ninvalid data", "void vpi_decodePlane( const vpi_PlaneParam& paramA, const ebs_ByteArr& "
                                         "bytesA, eim_ByteImage& imageA )" );
}

void vpi_PlaneParam::fields( ebs_Fields& f )
{
    f( "floor =  ", floor );
    f( "factor = ", factor );
    f( "base =   ", base );
    f( "radius = ", radius );
    f( "out down exp = ", outDownExp );
    // The exponent becomes a shift of 32-bit numbers in factorsFor and stepsFor, which 30 keeps in
    // range. The tables do not check it again, so code that sets the member itself has to keep to
    // the range.
    f.check( outDownExp >= 0 && outDownExp <= 30, "out down exp must be 0 to 30" );
}

void vpi_PlaneParam::stepTable( ebs_IntArr& tableA ) const
{
    tableA.size( area );
    for( int32 i = 0; i < area; ++i )
    {
        // Column plus row of the coefficient, so steps are equal along the diagonals: with the
        // defaults 10 + 1 * 7 = 17 at index 1 and at index 8, and 10 + 14 * 7 = 108 at index 63.
        // The mean takes the base instead, 10 + 40 = 50.
        const float rise = float( i % side + i / side ) * factor;
        // The lower limit keeps factorTable from dividing by 0, the upper one keeps its factors
        // from becoming 0.
        tableA[i] = std::clamp( ebs_round( floor + ( i ? rise : base ) ), 1, 65536 );
    }
}

void vpi_PlaneParam::factorTable( ebs_IntArr& tableA ) const
{
    stepTable( tableA );
    // Quantising can then multiply and shift instead of dividing. The quotient is cut, not
    // rounded: 65536 / 50 gives 1310.
    for( int32& element : tableA )
        element = 65536 / element;
}

namespace
{

// For one shift; means never take it.
ebs_IntArr factorsFor( const vpi_PlaneParam& paramA, int32 shiftA )
{
    ebs_IntArr factors;
    paramA.factorTable( factors );
    // Dividing the factor matches multiplying the step, here with rounding: 3855 for step 17
    // becomes ( 3855 + 8 ) >> 4 = 241 at shift 4, where stepsFor gives 17 << 4 = 272. Shift 0 must
    // skip the loop, as it would shift by -1.
    for( int32 i = 1; i < area && shiftA > 0; ++i )
        factors[i] = ( factors[i] + ( 1 << ( shiftA - 1 ) ) ) >> shiftA;
    return factors;
}
ebs_IntArr stepsFor( const vpi_PlaneParam& paramA, int32 shiftA )
{
    ebs_IntArr steps;
    paramA.stepTable( steps );
    // Index 0 is left out as in factorsFor, so the dc step is the same for every shift. The detour
    // through uint32 lets bits leave at the top without a signed overflow.
    for( int32 i = 1; i < area; ++i )
        steps[i] = int32( uint32( steps[i] ) << shiftA );
    return steps;
}

// Beyond the right and the lower edge the last pixels repeat.
void gather( const eim_ByteImage& imageA, int32 columnA, int32 rowA, int32* __restrict samplesA )
{
    // lastColumn is counted from the left edge of the block: at width 17, column 2 begins at pixel
    // 16 and has lastColumn 0, so all 8 samples of a row repeat that pixel.
    const int32 left = side * columnA, lastColumn = imageA.width() - 1 - left, lastRow = imageA.height() - 1;
    for( int32 y = 0; y < side; ++y, samplesA += side )
    {
        const uint8* const pixels = imageA.row( std::min( side * rowA + y, lastRow ) ) + left;
        // A block that lies wholly inside needs no limit for x, which leaves a plain loop. Taking
        // away 128 centres the samples on 0, so a flat block of 128 has no coefficients at all.
        if( lastColumn >= side - 1 )
            for( int32 x = 0; x < side; ++x )
                samplesA[x] = pixels[x] - 128;
        else
            for( int32 x = 0; x < side; ++x )
                samplesA[x] = pixels[std::min( x, lastColumn )] - 128;
    }
}

// The scan turned round: for each coefficient, how many bytes of the scan are needed to reach it.
// Index 8 is third in the scan, so at[8] is 3.
struct ScanEnds
{
    constexpr ScanEnds()
    {
        for( int32 i = 0; i < area; ++i )
            at[scan[i]] = uint8( i + 1 );
    }
    uint8 at[area] = {};
};

// One kind of bytes of a block, and how much of the scan it takes to hold those that are not neutral.
struct BlockBytes
{
    uint8 at[area];
    uint8 count = 0;
};

inline void count( BlockBytes& bytesA )
{
    static constexpr ScanEnds ends;
    uint8 count = 0;
    // The largest end among the bytes that differ from 128 is the count. If index 8 is the last of
    // them in the scan, 3 bytes are kept, those of 0, 1 and 8; if all are 128, the count is 0.
    for( int32 i = 0; i < area; ++i )
    {
        const uint8 mask = uint8( -int32( bytesA.at[i] != neutral ) ); // a condition would not become a vector
        count = std::max( count, uint8( ends.at[i] & mask ) );
    }
    bytesA.count = count;
}

ERT_CLONES void quantise( const int32* valuesA, const int32* factorsA, BlockBytes& highA, BlockBytes& lowA )
{
    // Adding 32768 before the shift rounds to the nearest: 4608 at factor 1310 gives 92. Even a
    // difference of 16384 at the largest factor, 65536, is 2^30 and fits.
    int32 codes[area];
    for( int32 i = 0; i < area; ++i )
        codes[i] = ( ( valuesA[i] * factorsA[i] + 32768 ) >> 16 ) + 0x8080;
    // The offset makes the low byte a signed remainder: 200 becomes 0x8148, high 129 and low 72,
    // which decodeBlock reads as 1 * 256 - 56. Values from -128 to 127 leave the high byte at 128.
    for( int32 i = 0; i < area; ++i )
        highA.at[i] = uint8( codes[i] >> 8 );
    for( int32 i = 0; i < area; ++i )
        lowA.at[i] = uint8( codes[i] );
    count( highA );
    count( lowA );
}

// Returns the dc that the decoder will have: those of later blocks are told by their difference from it, so what
// rounding takes away here they make up for.
int32 encodeBlock( const ebs_IntArr& factorsA, int32 dcStepA, int32 dcA, const eim_ByteImage& imageA, int32 columnA,
                   int32 rowA, uint8*& outA )
{
    int32 samples[area], values[area];
    gather( imageA, columnA, rowA, samples );
    vpi_fdct8x8( samples, values );
    // Only the difference from the expected dc is stored; decodeBlock adds the same dcA again.
    values[0] -= dcA;

    BlockBytes high, low;
    quantise( values, factorsA.data(), high, low );
    uint8* out = outA;
    *out++ = uint8( neutral + high.count );
    *out++ = uint8( neutral - low.count );
    // High bytes come first, each kind from its last kept place in the scan down to the dc.
    // decodeBlock reads in just this order.
    for( const BlockBytes* const bytes : { &high, &low } )
        for( int32 i = bytes->count; i-- > 0; )
            *out++ = bytes->at[scan[i]];
    outA = out;
    // Rebuilt from the stored code, not from the true sum: a sum of 4608 with dcA 0 is stored as
    // 92 steps of 50, so 4600 is returned.
    return dcA + ( ( high.at[0] - neutral ) * 256 + low.at[0] - neutral ) * dcStepA;
}

int32 decodeBlock( const ebs_IntArr& stepsA, int32 dcA, const uint8*& inA, const uint8* endA, eim_ByteImage& imageA,
                   int32 columnA, int32 rowA )
{
    if( endA - inA < 2 )
        refuse();
    // The second count is stored downwards, so 127 means one low byte. Both are checked against 64
    // before they index the scan, and their sum against the bytes left before any of them is read.
    const int32 highCount = *inA++ - neutral, lowCount = neutral - *inA++;
    const auto isCount = []( int32 countA ) { return countA >= 0 && countA <= area; };
    if( !isCount( highCount ) || !isCount( lowCount ) || endA - inA < highCount + lowCount )
        refuse();
    int32 values[area] = {};
    const int32* const steps = stepsA.data();
    for( int32 i = highCount; i-- > 0; )
        values[scan[i]] = ( *inA++ - neutral ) * 256 * steps[scan[i]];
    // Adds to what the high bytes left there; coefficients without a high byte begin at 0.
    for( int32 i = lowCount; i-- > 0; )
        values[scan[i]] += ( *inA++ - neutral ) * steps[scan[i]];
    values[0] += dcA;

    uint8 pixels[area];
    vpi_idct8x8( values, pixels );
    const int32 left = side * columnA, top = side * rowA;
    // Blocks at the right and lower edges reach beyond the picture, and only their part inside is
    // copied. The repeated pixels that gather put there are dropped.
    const int32 width = std::min( side, imageA.width() - left ), height = std::min( side, imageA.height() - top );
    for( int32 y = 0; y < height; ++y )
        if( width == side )
            std::memcpy( imageA.row( top + y ) + left, pixels + side * y, side );
        else
            std::copy_n( pixels + side * y, width, imageA.row( top + y ) + left );
    // The transform takes its input as const, so this is still the dequantised dc, equal to what
    // encodeBlock returned for the same block.
    return values[0];
}

int64 blocksAlong( int32 sizeA )
{
    // Rounds up, 17 pixels to 3 blocks and 0 to none. In 64 bits neither the addition here nor the
    // products of two such counts in getPlane overflow.
    return ( int64( sizeA ) + side - 1 ) / side;
}

// Calls codeA( column, row, isOutside, dc ) for each block, which returns the block's own dc.
template<class Code>
void forEachBlock( const vpi_PlaneParam& paramA, const eim_ByteImage& imageA, const Code& codeA )
{
    // An empty picture has no blocks, so its plane is the header alone.
    if( !imageA.size() )
        return;
    const vpi_Ellipse ellipse( imageA, paramA.radius );
    // Holds the dc of the latest block in each column. While a row is walked, entries from the
    // current column on still belong to the row above.
    ebs_IntArr above;
    above.size( int32( blocksAlong( imageA.width() ) ) );
    above.fill( 0 );
    for( int32 row = 0; row < blocksAlong( imageA.height() ); ++row )
        for( int32 column = 0, left = 0; column < above.size(); ++column )
        {
            // The centre of a block decides for all of it. Both sides work this out from size and
            // radius, so the stream needs no flag for it.
            const bool isOutside = ellipse.margin( side * column + side / 2, side * row + side / 2 ) < 0;
            // The mean of the neighbours above and to the left, with 0 for those beyond the edge.
            // In a flat first row whose first block has dc 4600, the second one expects ( 0 + 4600
            // + 1 ) >> 1 = 2300.
            left = above[column] = codeA( column, row, isOutside, ( above[column] + left + 1 ) >> 1 );
        }
}

// Writes a plane behind the first bytes and returns where it ends.
int32 putPlane( const vpi_PlaneParam& paramA, const eim_ByteImage& imageA, ebs_ByteArr& bytesA, int32 beginA )
{
    const int64 most =
        beginA + headerSize + blocksAlong( imageA.width() ) * blocksAlong( imageA.height() ) * longestRecord;
    // Room for the longest records is made at once, since out points into the array during the
    // whole walk and must not be left dangling by a later growth. With beginA above 0 the bytes
    // before it have to survive.
    bytesA.size( bytesA.checkedSize( most ), true );
    uint8* out = bytesA.data() + beginA;
    const int32 sides[] = { imageA.width(), imageA.height() };
    std::memcpy( out, sides, sizeof sides );
    out += headerSize;
    const ebs_IntArr factors[] = { factorsFor( paramA, 0 ), factorsFor( paramA, paramA.outDownExp ) };
    // One step serves blocks inside and outside the ellipse, because the shift leaves the dc
    // alone.
    const int32 dcStep = stepsFor( paramA, 0 )[0];
    forEachBlock( paramA, imageA,
                  [&]( int32 columnA, int32 rowA, bool isOutsideA, int32 dcA )
                  { return encodeBlock( factors[isOutsideA], dcStep, dcA, imageA, columnA, rowA, out ); } );
    return int32( out - bytesA.data() );
}

void getPlane( const vpi_PlaneParam& paramA, const uint8* inA, const uint8* endA, eim_ByteImage& imageA )
{
    int32 sides[2];
    if( endA - inA < headerSize )
        refuse();
    std::memcpy( sides, inA, sizeof sides );
    inA += headerSize;
    const auto [width, height] = sides;
    // A record has at least its two counts, so a size that needs more blocks than the bytes can
    // hold is refused before memory is taken for it.
    if( width < 0 || height < 0 || 2 * blocksAlong( width ) * blocksAlong( height ) > endA - inA )
        refuse();
    imageA.size( width, height );
    // Index 0 is for blocks inside the ellipse and 1 for those outside, as with the factors in
    // putPlane.
    const ebs_IntArr steps[] = { stepsFor( paramA, 0 ), stepsFor( paramA, paramA.outDownExp ) };
    forEachBlock( paramA, imageA,
                  [&]( int32 columnA, int32 rowA, bool isOutsideA, int32 dcA )
                  { return decodeBlock( steps[isOutsideA], dcA, inA, endA, imageA, columnA, rowA ); } );
}

// No picture packs into less than a bit for each byte.
void unpack( const ebs_ByteArr& bytesA, ebs_ByteArr& planesA )
{
    vpi_huffmanDecode( bytesA, planesA, 8 * int64( bytesA.size() ) );
}

} // namespace

int32 vpi_encodeBlock( const vpi_PlaneParam& paramA, int32 dcA, int32 shiftA, const eim_ByteImage& imageA,
                       int32 columnA, int32 rowA, ebs_ByteArr& bytesA )
{
    // encodeBlock writes through a plain pointer, so the longest record has to fit before it
    // starts; the array is cut to the true length afterwards.
    bytesA.size( longestRecord );
    uint8* out = bytesA.data();
    const int32 dcStep = stepsFor( paramA, shiftA )[0];
    const int32 dc = encodeBlock( factorsFor( paramA, shiftA ), dcStep, dcA, imageA, columnA, rowA, out );
    bytesA.size( int32( out - bytesA.data() ) );
    return dc;
}

int32 vpi_decodeBlock( const vpi_PlaneParam& paramA, int32 dcA, int32 shiftA, eim_ByteImage& imageA, int32 columnA,
                       int32 rowA, const ebs_ByteArr& bytesA )
{
    // The picture must already have its size and contain the block, since decodeBlock crops by
    // that size and writes straight into the rows.
    const uint8* in = bytesA.begin();
    return decodeBlock( stepsFor( paramA, shiftA ), dcA, in, bytesA.end(), imageA, columnA, rowA );
}

void vpi_encodePlane( const vpi_PlaneParam& paramA, const eim_ByteImage& imageA, ebs_ByteArr& bytesA )
{
    bytesA.size( putPlane( paramA, imageA, bytesA, 0 ) );
}

void vpi_decodePlane( const vpi_PlaneParam& paramA, const ebs_ByteArr& bytesA, eim_ByteImage& imageA )
{
    getPlane( paramA, bytesA.begin(), bytesA.end(), imageA );
}

void vpi_encode( const vpi_PlaneParam& paramA, const eim_ByteImage& imageA, ebs_ByteArr& bytesA )
{
    ebs_ByteArr plane;
    vpi_encodePlane( paramA, imageA, plane );
    vpi_huffmanEncode( plane, bytesA );
}

void vpi_decode( const vpi_PlaneParam& paramA, const ebs_ByteArr& bytesA, eim_ByteImage& imageA )
{
    ebs_ByteArr plane;
    unpack( bytesA, plane );
    vpi_decodePlane( paramA, plane, imageA );
}

// Both planes, behind the length of the first one.
void vpi_encode( const vpi_PlaneParam& paramA, const eim_UVByteImage& imageA, ebs_ByteArr& bytesA )
{
    constexpr int32 lengthSize = 4;
    eim_ByteImage plane( imageA.width(), imageA.height() );
    ebs_ByteArr planes;
    std::transform( imageA.begin(), imageA.end(), plane.begin(), []( const ebs_UVByte& pixel ) { return pixel.u; } );
    // The first plane starts behind the 4 bytes kept free for its length. Where it ends is both
    // the start of the second plane and the source of that length.
    const int32 uEnd = putPlane( paramA, plane, planes, lengthSize );
    std::transform( imageA.begin(), imageA.end(), plane.begin(), []( const ebs_UVByte& pixel ) { return pixel.v; } );
    planes.size( putPlane( paramA, plane, planes, uEnd ) );
    // Written last, through a fresh data(), because putPlane resizes the array for the second
    // plane.
    vpi_putOffsetInt32( uEnd - lengthSize, planes.data(), 1 );
    vpi_huffmanEncode( planes, bytesA );
}

void vpi_decode( const vpi_PlaneParam& paramA, const ebs_ByteArr& bytesA, eim_UVByteImage& imageA )
{
    constexpr int32 lengthSize = 4;
    ebs_ByteArr planes;
    unpack( bytesA, planes );
    if( planes.size() < lengthSize )
        refuse();
    const int32 uLength = vpi_getOffsetInt32( planes.data(), 1 );
    const uint8 *const begin = planes.begin() + lengthSize, *const end = planes.end();
    // Checked before begin + uLength is formed, which then stays within the array.
    if( uLength < 0 || uLength > end - begin )
        refuse();
    eim_ByteImage u, v;
    // The first plane gets its own end, so its records cannot run on into the second one.
    getPlane( paramA, begin, begin + uLength, u );
    getPlane( paramA, begin + uLength, end, v );
    // Each plane has its own header, and the loop below walks both by the size of u, so they have
    // to agree.
    if( u.width() != v.width() || u.height() != v.height() )
        refuse();
    imageA.size( u.width(), u.height() );
    std::transform( u.begin(), u.end(), v.begin(), imageA.begin(),
                    []( uint8 uA, uint8 vA ) {
                        return ebs_UVByte{ uA, vA };
                    } );
}
