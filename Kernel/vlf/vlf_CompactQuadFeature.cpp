/*
 * Evaluates two kinds of records that lay a grid of cells over an integral image: one adds or
 * subtracts 16 cells by the bits of sig, the other measures how strongly a wave runs through the
 * cells. Both take sum and variance from Extent, answer a flat patch with quantiser.value( 0 ),
 * and otherwise hand a response relative to the contrast to the quantiser. The corner weights are
 * derived from sig and not stored, so whatever changes sig has to call findCorners before value is
 * used.
 */
#include "vlf_CompactQuadFeature.h"

#include "vde_WaveTable.h"

#include <limits>

// The pixels under a grid.
struct Extent
{
    Extent( const vlf_Patch& patchA, const vde_CellGrid& gridA, int32 colsA )
        : corner( gridA.x + gridA.y * patchA.intWidth ), width( colsA * gridA.w ), height( colsA * gridA.h ),
          sum( sumOf( patchA.sums, patchA.intWidth ) ), area( float( width * height ) ),
          deviation( sumOf( patchA.squares, patchA.intWidth ) * area - sum * sum )
    {
    }
    float sumOf( const uint32* tableA, int32 strideA ) const
    {
        // Four corners of the integral image give the rectangle. The unsigned differences may wrap
        // on the way, which does no harm as long as the sum itself fits into 32 bits.
        const uint32 *const top = tableA + corner, *const bottom = top + height * strideA;
        return float( top[0] - top[width] - bottom[0] + bottom[width] );
    }
    // Negated, so that a deviation that is not a number counts as flat too. With a minimum of 0 or
    // more, whatever passes can be divided by.
    bool isFlat( float minVarianceA ) const { return !( deviation > area * area * minVarianceA ); }

    // Members are initialised in this order, and sumOf reads these three while sum and deviation
    // are set up, so they have to stay in front.
    int32 corner, width, height;
    float sum, area;
    float deviation; // the variance, times the squared area
};

void vlf_CompactQuadData::fields( ebs_Fields& f )
{
    grid.fields( f );
    f.word( " sig = " );
    f.value( sig );
    f.line( "" );
    f.word( "arg weight = " );
    f.value( quantiser.argWeight );
    f.word( " arg offset = " );
    f.value( quantiser.argOffset );
    f.line( "" );
    quantiser.tables( f );
    if( f.reading() )
        findCorners();
}

void vlf_CompactQuadData::checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const
{
    if( !grid.isInside( 4, 4, patchWidthA, patchHeightA ) )
        ert_raiseError( "%s:\nIntegrity test failed",
                        "void vlf_CompactQuadData::checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const" );
}

// A corner is shared by up to four cells, and its weight adds up the signs with which their sums
// take it. Places off the grid count 0. With all bits set only the four outer corners keep a
// weight: 1, -1, -1 and 1.
void vlf_CompactQuadData::findCorners()
{
    const auto sign = [this]( int32 rowA, int32 columnA )
    {
        const bool isCell = rowA >= 0 && columnA >= 0 && rowA < 4 && columnA < 4;
        return !isCell ? 0 : sig >> ( columnA + 4 * rowA ) & 1 ? 1 : -1;
    };
    for( int32 row = 0; row < 5; ++row )
        for( int32 column = 0; column < 5; ++column )
            cornerWeightsE[5 * row + column] = int8( sign( row, column ) - sign( row, column - 1 ) -
                                                     sign( row - 1, column ) + sign( row - 1, column - 1 ) );
}

void vlf_CompactQuadData::turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA )
{
    grid.turn( turnA, 4, 4, patchWidthA, patchHeightA );
    uint16 turned = 0;
    for( int32 i = 0; i < 16; ++i )
    {
        // Bit 6, for example, is column 2 in row 1.
        const vde_PatchRect cell = vde_PatchRect{ i % 4, i / 4, 1, 1 }.turned( turnA, 4, 4 );
        turned = uint16( turned | ( sig >> i & 1 ) << ( cell.x + 4 * cell.y ) );
    }
    sig = turned;
    findCorners();
}

float vlf_CompactQuadData::value( const vlf_Patch& patchA, float minVarianceA ) const
{
    const Extent extent( patchA, grid, 4 );
    if( extent.isFlat( minVarianceA ) )
        return quantiser.value( 0 );
    uint32 sum = 0;
    for( int32 row = 0; row < 5; ++row )
        for( int32 column = 0; column < 5; ++column )
            sum += cornerWeightsE[5 * row + column] *
                   patchA.sums[extent.corner + column * grid.w + row * grid.h * patchA.intWidth];
    // A negative response has wrapped in the unsigned sum, and the cast brings its sign back. The
    // root is the area times the standard deviation, so doubling all pixels leaves the quotient as
    // it was.
    return quantiser.value( float( float( int32( sum ) ) / std::sqrt( double( extent.deviation ) ) ) );
}

void vlf_CompactQuadFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "patch width =    ", patchWidthE );
    f( "patch height =   ", patchHeightE );
    f( "min variance =   ", minVarianceE );
    f( "stage size arr = ", stageSizeArrE );
    f( "rej thr arr =    ", rejThrArrE );
    f( "fpr arr =        ", fprArrE );
    f( "specs =          ", specsE );
    f( "active stages = ", activeStagesE );
    records( f );
}

void vlf_CompactWaveData::fields( ebs_Fields& f )
{
    grid.fields( f );
    f.word( " kx = " );
    f.value( kx );
    f.word( " ky = " );
    f.value( ky );
    f.line( "" );
    f.word( "gauss start = " );
    f.value( gaussStart );
    f.word( " gauss step = " );
    f.value( gaussStep );
    f.word( " arg weight = " );
    f.value( quantiser.argWeight );
    f.word( " arg offset = " );
    f.value( quantiser.argOffset );
    f.line( "" );
    quantiser.tables( f );
}

void vlf_CompactWaveData::checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const
{
    // The second test keeps the envelope index of the last cell within 255: 8 cells from 10 in
    // steps of 35 end at 255, steps of 36 would end at 262.
    if( !grid.isInside( cols, cols, patchWidthA, patchHeightA ) || gaussStart + ( cols - 1 ) * gaussStep > 255 )
        ert_raiseError( "%s:\nIntegrity test failed",
                        "void vlf_CompactWaveData::checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const" );
}

void vlf_CompactWaveData::turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA )
{
    grid.turn( turnA, cols, cols, patchWidthA, patchHeightA );
    // Copied first, since ky is computed from the old kx. A turn to the right makes (3, 1) into
    // (-1, 3).
    const int32 x = kx, y = ky;
    kx = int8( turnA == vde_RIGHT ? -y : turnA == vde_LEFT ? y : turnA == vde_MIRROR_X ? -x : x );
    ky = int8( turnA == vde_RIGHT ? x : turnA == vde_LEFT ? -x : turnA == vde_MIRROR_Y ? -y : y );
}

float vlf_CompactWaveData::value( const vlf_Patch& patchA, float minVarianceA ) const
{
    const Extent extent( patchA, grid, cols );
    if( extent.isFlat( minVarianceA ) )
        return quantiser.value( 0 );
    const vde_WaveTable& table = vde_WaveTable::get();
    // The mean of a cell, not of a pixel. Taking it off each cell keeps even brightness out of the
    // response.
    const float mean = extent.sum * ( 1 / float( cols * cols ) );
    const auto weight = [&]( int32 cellA ) { return gaussStep ? table.envelope[gaussStart + cellA * gaussStep] : 1; };
    // With a step of 2, four cells get the phases -3, -1, 1, 3 and five cells -4, -2, 0, 2, 4. An
    // odd step over an even count is off by half a unit, which the shift drops.
    const auto start = [this]( int32 stepA ) // the phase is 0 in the middle
    { return ( 1 - cols % 2 ) * ( stepA >> 1 ) - stepA * ( cols >> 1 ); };

    float cosine = 0, sine = 0;
    for( int32 row = 0; row < cols; ++row )
    {
        const uint32* const top = patchA.sums + extent.corner + row * grid.h * patchA.intWidth;
        const uint32* const bottom = top + grid.h * patchA.intWidth;
        float rowCosine = 0, rowSine = 0;
        for( int32 column = 0; column < cols; ++column )
        {
            const int32 left = column * grid.w, right = left + grid.w;
            const auto sum = int32( top[left] - top[right] - bottom[left] + bottom[right] );
            const float share = ( float( sum ) - mean ) * weight( column );
            const int32 phase = start( ky ) + row * ky + start( kx ) + column * kx;
            rowCosine += share * table.cos( phase );
            rowSine += share * table.sin( phase );
        }
        cosine += rowCosine * weight( row );
        sine += rowSine * weight( row );
    }
    // The squares make the result independent of where the wave starts. They already match the
    // scale of deviation, so no root is needed.
    return quantiser.value( ( cosine * cosine + sine * sine ) / extent.deviation );
}

void vlf_CompactWaveFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "patch width =    ", patchWidthE );
    f( "patch height =   ", patchHeightE );
    f( "min variance =   ", minVarianceE );
    f( "cols =           ", colsE );
    f( "stage size arr = ", stageSizeArrE );
    f( "acc thr arr =    ", accThrArrE );
    f( "rej thr arr =    ", rejThrArrE );
    f( "fpr arr = ", fprArrE );
    f( "specs =   ", specsE );
    f( "active stages = ", activeStagesE );
    f.check( colsE >= 0 && colsE < 256, "a wave has up to 255 cells" );
    // The records do not store cols themselves, so they get it through this blank, and colsE has
    // to be read before them.
    vlf_CompactWaveData blank;
    blank.cols = colsE;
    records( f, blank );
    // Data without acceptance thresholds gets one for each rejection threshold, at the largest
    // float, which no finite number exceeds.
    if( f.reading() && accThrArrE.size() == 0 )
    {
        accThrArrE.size( rejThrArrE.size() );
        accThrArrE.fill( std::numeric_limits<float>::max() );
    }
}
