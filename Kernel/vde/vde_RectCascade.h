#pragma once

#include "vde_Cascade.h"

// A pattern of light and dark rectangles. How strongly it shows, in 16 steps, tells its activity from a table.
template<class FeatureT>
struct vde_RectData
{
    using Feature = FeatureT;
    using Patch = typename Feature::Patch;
    static constexpr int32 channels = Patch::sumsPerCorner;
    static constexpr int64 leastBytes = 28;

    void fields( ebs_Fields& f );
    void checkIntegrity( const char* nameA, int32 patchWidthA, int32 patchHeightA ) const;
    void turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA );
    void negate(); // for the negative of the pattern
    int32 value( const Patch& patchA, int32 normaliserA ) const;

    int32 shape() const { return type / channels; } // see vde_CellPattern
    int32 color() const { return type % channels; } // the channel that it looks at

    vde_CellGrid grid;
    uint8 type = 0; // both of them
    uint8 actShift = 0;
    uint16 argWeight = 0;
    int8 actArr[16] = {};
    int32 argOffset = 0;
};

// The cascade of the detectors and classifiers: integers but for one normalisation a patch, by the first channel, and
// one sum a stage.
template<class Data>
class vde_RectCascade : public vde_Cascade<Data>
{
    K_OBJECT( vde_RectCascade, vde_Cascade<Data> )
    using typename Base::Opinion;
    using typename Base::Patch;
    float activity( const Patch& patchA ) const override;
    using Base::evaluate;
    int32 evaluate( const Patch& patchA, Opinion& opinionA ) const override;
    int32 evaluate( const Patch& patchA, float invDevA, Opinion& opinionA ) const override;

protected:
    float invAreaE = 0;
    float groundVarianceE = 0;

private:
    float variance( const Patch& patchA ) const;
    int32 evaluateNormalised( const Patch& patchA, int32 normaliserA, Opinion& opinionA ) const;
    static int32 normaliser( float varianceA )
    {
        return ebs_round( float( 16384 / std::sqrt( double( varianceA ) ) ) );
    }
    // The values are whole numbers of 1 / 65536.
    static float addStage( float activityA, const Data* firstA, const Data* endA, const Patch& patchA,
                           int32 normaliserA );
};

template<class Feature>
void vde_RectData<Feature>::fields( ebs_Fields& f )
{
    grid.fields( f );
    if( channels > 1 && f.text() )
    {
        int32 shape = this->shape(), color = this->color();
        f.word( " shape = " );
        f.value( shape );
        f.word( " color = " );
        f.value( color );
        f.check( shape >= 0 && shape < vde_CellPattern::count && color >= 0 && color < channels,
                 "there is no such shape or color" );
        if( f.reading() )
            type = uint8( shape * channels + color );
    }
    else
    {
        f.word( " type = " );
        f.value( type );
    }
    f.line( "" );
    f.word( "arg offset = " );
    f.value( argOffset );
    f.word( " arg weight = " );
    f.value( argWeight );
    f.line( "" );
    vde_byteList( f, "act arr = (", actArr );
    f( "act shift = ", actShift );
}

template<class Feature>
void vde_RectData<Feature>::checkIntegrity( const char* nameA, int32 patchWidthA, int32 patchHeightA ) const
{
    if( shape() >= vde_CellPattern::count )
        ert_raiseError( "bool %s::inside( int32 patchWidthA, int32 patchHeightA ) const:\ninvalid type", nameA );
    const vde_CellPattern& pattern = vde_CellPattern::of( shape() );
    vde_checkRecord( grid.isInside( pattern.columns, pattern.rows, patchWidthA, patchHeightA ), nameA );
}

template<class Feature>
void vde_RectData<Feature>::turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA )
{
    const vde_CellPattern& pattern = vde_CellPattern::of( shape() );
    grid.turn( turnA, pattern.columns, pattern.rows, patchWidthA, patchHeightA );
    bool isNegative = false;
    type = uint8( vde_CellPattern::turned( shape(), turnA, isNegative ) * channels + color() );
    if( isNegative )
        negate();
}

template<class Feature>
void vde_RectData<Feature>::negate()
{
    argOffset = ( 1 << 28 ) - 1 - argOffset;
    std::reverse( std::begin( actArr ), std::end( actArr ) );
}

template<class Feature>
int32 vde_RectData<Feature>::value( const Patch& patchA, int32 normaliserA ) const
{
    const uint32* const corner = patchA.sums + color() + channels * grid.x + grid.y * patchA.intWidth;
    uint32 response = 0;
    for( const vde_CellPattern::Corner& place : vde_CellPattern::of( shape() ) )
        response += place.weight * corner[channels * place.column * grid.w + place.row * grid.h * patchA.intWidth];
    const int32 step = int32( response * argWeight * uint32( normaliserA ) + uint32( argOffset ) ) >> 24;
    return vde_shifted( actArr[std::clamp( step, 0, 15 )], actShift );
}

template<class Data>
const ebs_ClassId& vde_RectCascade<Data>::record()
{
    return Data::Feature::record();
}

template<class Data>
float vde_RectCascade<Data>::variance( const Patch& patchA ) const
{
    patchA.check( this->patchWidthE, this->patchHeightE );
    const float mean = vde_patchSum( patchA, patchA.sums ) * invAreaE;
    return groundVarianceE + vde_patchSum( patchA, patchA.squares ) * invAreaE - mean * mean;
}

template<class Data>
float vde_RectCascade<Data>::addStage( float activityA, const Data* firstA, const Data* endA, const Patch& patchA,
                                       int32 normaliserA )
{
    int32 sum = 0;
    for( const Data* data = firstA; data < endA; ++data )
        sum += data->value( patchA, normaliserA );
    return float( activityA + sum / 65536.0 );
}

template<class Data>
float vde_RectCascade<Data>::activity( const Patch& patchA ) const
{
    const float variance = std::max( this->variance( patchA ), this->minVarianceE );
    const int32 normal = variance > 0 ? normaliser( variance ) : 0;
    const int32 limit = this->activeStagesE < 0 ? this->stages() : this->activeStagesE;
    float activity = 0;
    const Data* record = this->dataArrE.begin();
    for( int32 stage = 0; stage < limit; ++stage )
    {
        const Data* const end = record + uint16( this->stageSizeArrE[stage] );
        activity = addStage( activity, record, end, patchA, normal );
        record = end;
    }
    return activity;
}

template<class Data>
int32 vde_RectCascade<Data>::evaluate( const Patch& patchA, Opinion& opinionA ) const
{
    const float variance = this->variance( patchA );
    if( variance < this->minVarianceE || !( variance > 0 ) )
        return opinionA.status = -1;
    return evaluateNormalised( patchA, normaliser( variance ), opinionA );
}

template<class Data>
int32 vde_RectCascade<Data>::evaluate( const Patch& patchA, float invDevA, Opinion& opinionA ) const
{
    patchA.check( this->patchWidthE, this->patchHeightE );
    return evaluateNormalised( patchA, ebs_round( invDevA * 16384.0f ), opinionA );
}

template<class Data>
int32 vde_RectCascade<Data>::evaluateNormalised( const Patch& patchA, int32 normaliserA, Opinion& opinionA ) const
{
    return this->run( opinionA, [&]( float activityA, const Data* firstA, const Data* endA )
                      { return addStage( activityA, firstA, endA, patchA, normaliserA ); } );
}
