#pragma once

#include "vde_Cascade.h"
#include "vde_WaveTable.h"

#include <limits>

// Cascades whose records are normalised by themselves, by what they see.

// The pixels under a grid.
template<class Patch>
struct vde_Extent
{
    static constexpr int32 channels = Patch::sumsPerCorner;
    vde_Extent( const Patch& patchA, const vde_CellGrid& gridA, int32 colsA, int32 colorA )
        : corner( colorA + channels * gridA.x + gridA.y * patchA.intWidth ), width( colsA * gridA.w ),
          height( colsA * gridA.h ), sum( sumOf( patchA.sums, patchA.intWidth ) ), area( float( width * height ) ),
          deviation( sumOf( patchA.squares, patchA.intWidth ) * area - sum * sum )
    {
    }
    float sumOf( const uint32* tableA, int32 strideA ) const
    {
        const uint32 *const top = tableA + corner, *const bottom = top + height * strideA;
        const int32 right = channels * width;
        return float( top[0] - top[right] - bottom[0] + bottom[right] );
    }
    bool isFlat( float minVarianceA ) const { return !( deviation > area * area * minVarianceA ); }

    int32 corner, width, height;
    float sum, area;
    float deviation; // the variance, times the squared area
};

// A pattern of 4 x 4 cells, each light or dark.
template<class FeatureT, class Data>
struct vde_QuadData
{
    using Feature = FeatureT;
    using Patch = typename Feature::Patch;
    static constexpr int32 channels = Patch::sumsPerCorner;
    static constexpr int64 leastBytes = channels > 1 ? 47 : 46;

    void fields( ebs_Fields& f );
    void checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const
    {
        vde_checkRecord( grid.isInside( 4, 4, patchWidthA, patchHeightA ), Data::name );
    }
    void turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA );
    float value( const Patch& patchA, float minVarianceA ) const;

    // Whether a cell is light, in any pattern of this kind.
    bool getSig( uint16* sigPtrA, int32 rowA, int32 colA ) const
    {
        return *sigPtrA & sigBit( rowA, colA, "bool %s::getSig( uint16* sigPtrA, int32 rowA, int32 colA ) const" );
    }
    void setSig( uint16* sigPtrA, int32 rowA, int32 colA, bool valA ) const
    {
        const uint16 bit =
            sigBit( rowA, colA, "void %s::setSig( uint16* sigPtrA, int32 rowA, int32 colA, bool valA ) const" );
        *sigPtrA = uint16( valA ? *sigPtrA | bit : *sigPtrA & ~bit );
    }

    vde_CellGrid grid;
    uint16 sig = 0; // a bit for each light cell, row by row
    uint8 color = 0;
    vde_Quantiser quantiser;

private:
    static uint16 sigBit( int32 rowA, int32 colA, const char* signatureA )
    {
        if( rowA < 0 || rowA > 3 || colA < 0 || colA > 3 )
            ert_raiseError( "%s:\nrow or column out of range", ebs_String( signatureA, Data::name ).text() );
        return uint16( 1 << ( colA + 4 * rowA ) );
    }
    void findCorners();
    int8 cornerWeightsE[25] = {}; // follow from the cells
};

// A wave over a grid of cells, in any direction and phase.
template<class FeatureT, class Data>
struct vde_WaveData
{
    using Feature = FeatureT;
    using Patch = typename Feature::Patch;
    static constexpr int32 channels = Patch::sumsPerCorner;
    static constexpr int64 leastBytes = channels > 1 ? 52 : 48;

    void fields( ebs_Fields& f );
    void checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const
    {
        vde_checkRecord( grid.isInside( cols, cols, patchWidthA, patchHeightA ) &&
                             gaussStart + ( cols - 1 ) * gaussStep <= 256,
                         Data::name );
    }
    void turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA );
    float value( const Patch& patchA, float minVarianceA ) const;

    vde_CellGrid grid;
    int8 kx = 0; // steps of the phase from cell to cell, 256 a turn
    int8 ky = 0;
    uint8 gaussStart = 0; // the envelope over the cells; none when its step is 0
    uint8 gaussStep = 0;
    vde_Quantiser quantiser;
    uint32 color = 0;
    int32 cols = 0; // that of the feature
};

template<class Data>
class vde_QuadCascade : public vde_Cascade<Data>
{
    K_OBJECT( vde_QuadCascade, vde_Cascade<Data> )
    using typename Base::Opinion;
    using typename Base::Patch;
    float activity( const Patch& patchA ) const override;
    using Base::evaluate;
    int32 evaluate( const Patch& patchA, Opinion& opinionA ) const override;

protected:
    void quadFields( ebs_Fields& f );               // all of them
    void waveRecords( ebs_Fields& f, int32 colsA ); // the last of them; each record has so many cells in a row
};

template<class Feature, class Data>
void vde_QuadData<Feature, Data>::fields( ebs_Fields& f )
{
    grid.fields( f );
    f.word( " sig = " );
    f.value( sig );
    f.line( "" );
    if( channels > 1 )
    {
        f( "color = ", color );
        f.check( color < channels, "there is no such color" );
    }
    quantiser.argFields( f, "arg weight = " );
    quantiser.tables( f );
    if( channels > 1 )
        f.line( "" );
    if( f.reading() )
        findCorners();
}

template<class Feature, class Data>
void vde_QuadData<Feature, Data>::findCorners()
{
    const auto sign = [this]( int32 rowA, int32 columnA )
    {
        const bool isCell = rowA >= 0 && columnA >= 0 && rowA < 4 && columnA < 4;
        return !isCell ? 0 : getSig( &sig, rowA, columnA ) ? 1 : -1;
    };
    for( int32 row = 0; row < 5; ++row )
        for( int32 column = 0; column < 5; ++column )
            cornerWeightsE[5 * row + column] = int8( sign( row, column ) - sign( row, column - 1 ) -
                                                     sign( row - 1, column ) + sign( row - 1, column - 1 ) );
}

template<class Feature, class Data>
void vde_QuadData<Feature, Data>::turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA )
{
    grid.turn( turnA, 4, 4, patchWidthA, patchHeightA );
    uint16 turned = 0;
    for( int32 row = 0; row < 4; ++row )
        for( int32 column = 0; column < 4; ++column )
        {
            const vde_PatchRect cell = vde_PatchRect{ column, row, 1, 1 }.turned( turnA, 4, 4 );
            setSig( &turned, cell.y, cell.x, getSig( &sig, row, column ) );
        }
    sig = turned;
    findCorners();
}

template<class Feature, class Data>
float vde_QuadData<Feature, Data>::value( const Patch& patchA, float minVarianceA ) const
{
    const vde_Extent<Patch> extent( patchA, grid, 4, color );
    if( extent.isFlat( minVarianceA ) )
        return quantiser.value( 0 );
    uint32 sum = 0;
    for( int32 row = 0; row < 5; ++row )
        for( int32 column = 0; column < 5; ++column )
            sum += cornerWeightsE[5 * row + column] *
                   patchA.sums[extent.corner + channels * column * grid.w + row * grid.h * patchA.intWidth];
    return quantiser.value( float( float( int32( sum ) ) / std::sqrt( double( extent.deviation ) ) ) );
}

template<class Feature, class Data>
void vde_WaveData<Feature, Data>::fields( ebs_Fields& f )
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
    quantiser.argFields( f, " arg weight = " );
    quantiser.tables( f );
    if( channels > 1 )
    {
        f( "color = ", color );
        f.check( color < uint32( channels ), "there is no such color" );
    }
}

template<class Feature, class Data>
void vde_WaveData<Feature, Data>::turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA )
{
    grid.turn( turnA, cols, cols, patchWidthA, patchHeightA );
    const int32 x = kx, y = ky;
    kx = int8( turnA == vde_RIGHT ? -y : turnA == vde_LEFT ? y : turnA == vde_MIRROR_X ? -x : x );
    ky = int8( turnA == vde_RIGHT ? x : turnA == vde_LEFT ? -x : turnA == vde_MIRROR_Y ? -y : y );
}

template<class Feature, class Data>
float vde_WaveData<Feature, Data>::value( const Patch& patchA, float minVarianceA ) const
{
    const vde_Extent<Patch> extent( patchA, grid, cols, int32( color ) );
    if( extent.isFlat( minVarianceA ) )
        return quantiser.value( 0 );
    const vde_WaveTable& table = vde_WaveTable::get();
    const float mean = extent.sum * ( 1 / float( cols * cols ) );
    const auto weight = [&]( int32 cellA ) { return gaussStep ? table.envelope[gaussStart + cellA * gaussStep] : 1; };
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
            const int32 left = channels * column * grid.w, right = left + channels * grid.w;
            const auto sum = int32( top[left] - top[right] - bottom[left] + bottom[right] );
            const float share = ( float( sum ) - mean ) * weight( column );
            const int32 phase = start( ky ) + row * ky + start( kx ) + column * kx;
            rowCosine += share * table.cos( phase );
            rowSine += share * table.sin( phase );
        }
        cosine += rowCosine * weight( row );
        sine += rowSine * weight( row );
    }
    return quantiser.value( ( cosine * cosine + sine * sine ) / extent.deviation );
}

template<class Data>
const ebs_ClassId& vde_QuadCascade<Data>::record()
{
    return Data::Feature::record();
}

template<class Data>
void vde_QuadCascade<Data>::quadFields( ebs_Fields& f )
{
    f.version( this->classId(), 100 );
    f( "patch width =    ", this->patchWidthE );
    f( "patch height =   ", this->patchHeightE );
    f( "min variance =   ", this->minVarianceE );
    f( "stage size arr = ", this->stageSizeArrE );
    f( "rej thr arr =    ", this->rejThrArrE );
    f( "fpr arr =        ", this->fprArrE );
    f( "specs =          ", this->specsE );
    f( "active stages = ", this->activeStagesE );
    this->records( f );
}

template<class Data>
void vde_QuadCascade<Data>::waveRecords( ebs_Fields& f, int32 colsA )
{
    f.check( colsA >= 0 && colsA < 256, "a wave has up to 255 cells" );
    Data blank;
    blank.cols = colsA;
    this->records( f, blank );
    if( f.reading() && this->accThrArrE.size() == 0 )
    {
        this->accThrArrE.size( this->rejThrArrE.size() );
        this->accThrArrE.fill( std::numeric_limits<float>::max() );
    }
}

template<class Data>
float vde_QuadCascade<Data>::activity( const Patch& patchA ) const
{
    patchA.check( this->patchWidthE, this->patchHeightE );
    int32 count = 0;
    for( int32 stage = 0; stage < this->activeStagesE; ++stage )
        count += uint16( this->stageSizeArrE[stage] );
    float sum = 0;
    for( int32 i = 0; i < count; ++i )
        sum += this->dataArrE[i].value( patchA, this->minVarianceE );
    return sum;
}

template<class Data>
int32 vde_QuadCascade<Data>::evaluate( const Patch& patchA, Opinion& opinionA ) const
{
    patchA.check( this->patchWidthE, this->patchHeightE );
    return this->run( opinionA,
                      [&]( float activityA, int32 firstA, int32 endA )
                      {
                          for( int32 i = firstA; i < endA; ++i )
                              activityA += this->dataArrE[i].value( patchA, this->minVarianceE );
                          return activityA;
                      } );
}
