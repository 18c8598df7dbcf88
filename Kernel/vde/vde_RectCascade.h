#pragma once

#include "vde_Cascade.h"
#include "vde_RectLayout.h"

// A pattern of light and dark rectangles. How strongly it shows, in 16 steps, tells its activity from a table.
template<class FeatureT, class Data>
struct vde_RectData
{
    using Feature = FeatureT;
    using Patch = typename Feature::Patch;
    static constexpr int32 channels = Patch::sumsPerCorner;
    static constexpr int64 leastBytes = 28;

    void fields( ebs_Fields& f );
    void checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const;
    void turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA );
    void negate(); // for the negative of the pattern
    void addTo( vde_RectLayout& layoutA ) const;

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
    void evaluateRow( const Patch& patchA, int32 countA, Opinion* opinionsA ) const override;
    void roll( float angleA ) override
    {
        layoutE.clear();
        Base::roll( angleA );
    }
    void mirror( float angleA ) override
    {
        layoutE.clear();
        Base::mirror( angleA );
    }

protected:
    float invAreaE = 0;
    float groundVarianceE = 0;

private:
    float variance( const Patch& patchA, int32 shiftA = 0 ) const; // of the patch that much further
    bool isFlat( float varianceA ) const { return varianceA < this->minVarianceE || !( varianceA > 0 ); }
    const vde_RectLayout& layout( int32 intWidthA ) const;
    int32 evaluateNormalised( const Patch& patchA, int32 shiftA, int32 normaliserA, int32 stageA,
                              Opinion& opinionA ) const; // from that stage on
    void evaluateBlock( const Patch& patchA, int32 shiftA, Opinion* opinionsA ) const;
    static int32 normaliser( float varianceA )
    {
        return ebs_round( float( 16384 / std::sqrt( double( varianceA ) ) ) );
    }
    // The values are whole numbers of 1 / 65536.
    static float withStage( float activityA, int32 sumA ) { return float( activityA + sumA / 65536.0 ); }

    ebs_Cache<vde_RectLayout> layoutE;
};

template<class Feature, class Data>
void vde_RectData<Feature, Data>::fields( ebs_Fields& f )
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
    if( channels > 1 )
        f.line( "" );
}

template<class Feature, class Data>
void vde_RectData<Feature, Data>::checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const
{
    if( shape() >= vde_CellPattern::count )
        ert_raiseError( "bool %s::inside( int32 patchWidthA, int32 patchHeightA ) const:\ninvalid type", Data::name );
    const vde_CellPattern& pattern = vde_CellPattern::of( shape() );
    vde_checkRecord( grid.isInside( pattern.columns, pattern.rows, patchWidthA, patchHeightA ), Data::name );
}

template<class Feature, class Data>
void vde_RectData<Feature, Data>::turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA )
{
    const vde_CellPattern& pattern = vde_CellPattern::of( shape() );
    grid.turn( turnA, pattern.columns, pattern.rows, patchWidthA, patchHeightA );
    bool isNegative = false;
    type = uint8( vde_CellPattern::turned( shape(), turnA, isNegative ) * channels + color() );
    if( isNegative )
        negate();
}

template<class Feature, class Data>
void vde_RectData<Feature, Data>::negate()
{
    argOffset = ( 1 << 28 ) - 1 - argOffset;
    std::reverse( std::begin( actArr ), std::end( actArr ) );
}

template<class Feature, class Data>
void vde_RectData<Feature, Data>::addTo( vde_RectLayout& layoutA ) const
{
    for( const vde_CellPattern::Corner& corner : vde_CellPattern::of( shape() ) )
        layoutA.corners.push_back( { color() + channels * ( grid.x + corner.column * grid.w ) +
                                         ( grid.y + corner.row * grid.h ) * layoutA.intWidth,
                                     corner.weight } );
    vde_RectLayout::Weak weak = { layoutA.corners.size(), argWeight, argOffset, {} };
    std::transform( std::begin( actArr ), std::end( actArr ), weak.activities,
                    [this]( int8 activityA ) { return vde_shifted( activityA, actShift ); } );
    layoutA.weaks.push_back( weak );
}

template<class Data>
const ebs_ClassId& vde_RectCascade<Data>::record()
{
    return Data::Feature::record();
}

template<class Data>
const vde_RectLayout& vde_RectCascade<Data>::layout( int32 intWidthA ) const
{
    vde_RectLayout& layout = *layoutE;
    if( layout.intWidth != intWidthA || int32( layout.weaks.size() ) != this->dataArrE.size() )
    {
        layout = {};
        layout.intWidth = intWidthA;
        for( const Data& data : this->dataArrE )
            data.addTo( layout );
    }
    return layout;
}

template<class Data>
float vde_RectCascade<Data>::variance( const Patch& patchA, int32 shiftA ) const
{
    const float mean = vde_patchSum( patchA, patchA.sums + shiftA ) * invAreaE;
    return groundVarianceE + vde_patchSum( patchA, patchA.squares + shiftA ) * invAreaE - mean * mean;
}

template<class Data>
float vde_RectCascade<Data>::activity( const Patch& patchA ) const
{
    patchA.check( this->patchWidthE, this->patchHeightE );
    const vde_RectLayout& layout = this->layout( patchA.intWidth );
    const float variance = std::max( this->variance( patchA ), this->minVarianceE );
    const int32 normal = variance > 0 ? normaliser( variance ) : 0;
    const int32 limit = this->activeStagesE < 0 ? this->stages() : this->activeStagesE;
    float activity = 0;
    int32 record = 0;
    for( int32 stage = 0; stage < limit; ++stage )
    {
        const int32 end = record + uint16( this->stageSizeArrE[stage] );
        activity = withStage( activity, layout.sum( record, end, patchA.sums, normal ) );
        record = end;
    }
    return activity;
}

template<class Data>
int32 vde_RectCascade<Data>::evaluate( const Patch& patchA, Opinion& opinionA ) const
{
    patchA.check( this->patchWidthE, this->patchHeightE );
    const float variance = this->variance( patchA );
    return isFlat( variance ) ? opinionA.status = -1
                              : evaluateNormalised( patchA, 0, normaliser( variance ), 0, opinionA );
}

template<class Data>
int32 vde_RectCascade<Data>::evaluate( const Patch& patchA, float invDevA, Opinion& opinionA ) const
{
    patchA.check( this->patchWidthE, this->patchHeightE );
    return evaluateNormalised( patchA, 0, ebs_round( invDevA * 16384.0f ), 0, opinionA );
}

template<class Data>
int32 vde_RectCascade<Data>::evaluateNormalised( const Patch& patchA, int32 shiftA, int32 normaliserA, int32 stageA,
                                                 Opinion& opinionA ) const
{
    const vde_RectLayout& layout = this->layout( patchA.intWidth );
    return this->run(
        opinionA,
        [&]( float activityA, int32 firstA, int32 endA )
        { return withStage( activityA, layout.sum( firstA, endA, patchA.sums + shiftA, normaliserA ) ); },
        stageA );
}

template<class Data>
void vde_RectCascade<Data>::evaluateRow( const Patch& patchA, int32 countA, Opinion* opinionsA ) const
{
    int32 done = 0;
    if( Patch::sumsPerCorner == 1 && countA > 0 )
    {
        patchA.check( std::max( this->patchWidthE, patchA.width ) + countA - 1, this->patchHeightE );
        for( ; done + vde_RectLayout::block <= countA; done += vde_RectLayout::block )
            evaluateBlock( patchA, done, opinionsA + done );
    }
    Patch rest = patchA;
    rest.moveTo( patchA.x + done, patchA.y );
    Base::evaluateRow( rest, countA - done, opinionsA + done );
}

// Looks at patches side by side as long as several of them are in the race.
template<class Data>
void vde_RectCascade<Data>::evaluateBlock( const Patch& patchA, int32 shiftA, Opinion* opinionsA ) const
{
    constexpr int32 block = vde_RectLayout::block;
    const vde_RectLayout& layout = this->layout( patchA.intWidth );
    const int32 limit = std::max( this->activeStagesE, 0 );
    int32 normalisers[block] = {}, left[block], leftCount = 0;
    for( int32 i = 0; i < block; ++i )
    {
        opinionsA[i] = Opinion();
        const float variance = this->variance( patchA, shiftA + i );
        if( isFlat( variance ) )
            opinionsA[i].status = -1;
        else
        {
            normalisers[i] = normaliser( variance );
            left[leftCount++] = i;
        }
    }

    int32 stage = 0, record = 0;
    for( ; stage < limit && leftCount > 1; ++stage )
    {
        int32 sums[block], stillLeft = 0;
        const int32 end = record + uint16( this->stageSizeArrE[stage] );
        layout.blockSums( record, end, patchA.sums + shiftA, normalisers, sums );
        record = end;
        for( int32 k = 0; k < leftCount; ++k )
        {
            Opinion& opinion = opinionsA[left[k]];
            opinion.activity = withStage( opinion.activity, sums[left[k]] );
            opinion.status = this->judge( stage, opinion.activity, opinion.confidence );
            if( opinion.status == 0 )
                left[stillLeft++] = left[k];
            else
            {
                opinion.stage = uint32( stage );
                opinion.stages = uint32( limit );
            }
        }
        leftCount = stillLeft;
    }
    for( int32 k = 0; k < leftCount; ++k )
        evaluateNormalised( patchA, shiftA + left[k], normalisers[left[k]], stage, opinionsA[left[k]] );
}
