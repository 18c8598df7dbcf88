#pragma once

#include "ebs_ObjectList.h"
#include "vde_Feature.h"

#include <vector>

// The channels of a detector: copies of its features that are turned by quarters and, where they know heads that look
// to a side, mirrored, as far as they cover the rolls of the search. Feature is the interface that a library made of
// vde_Feature.
template<class Feature>
class vde_ChannelArr
{
public:
    using Patch = typename Feature::Patch;
    using Opinion = typename Feature::Opinion;
    using Specs = typename Feature::Specs;

    int32 patchWidth() const { return featureListE.size() ? feature( 0 ).patchWidth() : 0; }
    int32 patchHeight() const { return featureListE.size() ? feature( 0 ).patchHeight() : 0; }
    bool fits( int32 patchWidthA, int32 patchHeightA ) const // the patch of a detector
    {
        return featureListE.size() == 0 || ( patchWidth() == patchWidthA && patchHeight() == patchHeightA );
    }
    int32 size() const { return int32( workE->channels.size() ); }
    const Feature& operator[]( int32 indexA ) const { return *workE->channels[size_t( indexA )]; }

    // The patch is that of the detector.
    void init( float rollStartA, float rollRangeA, int32 patchWidthA, int32 patchHeightA ) const;
    void reduceStages( int32 countA ) const; // each channel keeps one at least

    // Selects the channels that accept the patch, and returns their number. None does when the patch is flat.
    int32 preEvaluate( const Patch& patchA, float minVarianceA ) const;
    void selectCovered( const vde_ChannelArr& preA ) const; // those for a pose that a selected one of the others covers
    const std::vector<int32>& selection() const { return workE->selection; } // by their numbers

    // Calls hitA( opinion, specs, number ) with what each channel thinks of the patch.
    template<class Hit>
    void evaluateSelected( const Patch& patchA, const Hit& hitA ) const
    {
        for( const int32 number : workE->selection )
            evaluateChannel( patchA, number, hitA );
    }
    template<class Hit>
    void evaluateAll( const Patch& patchA, const Hit& hitA ) const
    {
        for( int32 number = 0; number < size(); ++number )
            evaluateChannel( patchA, number, hitA );
    }

protected:
    ebs_ObjectList featureListE;

private:
    struct Work
    {
        std::vector<ert_TmplPtr<Feature>> channels;
        std::vector<int32> selection;
        float invArea = 0;
    };
    const Feature& feature( int32 indexA ) const { return featureListE[indexA].template object<Feature>(); }
    [[noreturn]] static void refuse( const char* textA );
    template<class Hit>
    void evaluateChannel( const Patch& patchA, int32 numberA, const Hit& hitA ) const
    {
        const Feature& channel = ( *this )[numberA];
        Opinion opinion = Feature::unjudged();
        channel.evaluate( patchA, opinion );
        hitA( opinion, channel.specs(), numberA );
    }

    ebs_Cache<Work> workE;
};

template<class Feature>
void vde_ChannelArr<Feature>::refuse( const char* textA )
{
    ert_raiseError( "void %.3s_ChannelArr::init( float rollStartA, float rollRangeA, int32 patchWidthA, int32 "
                    "patchHeightA ) const:\n%s",
                    Feature::record().name(), textA );
}

template<class Feature>
void vde_ChannelArr<Feature>::init( float rollStartA, float rollRangeA, int32 patchWidthA, int32 patchHeightA ) const
{
    *workE = {};
    workE->invArea = float( 1 / ( double( patchWidthA ) * patchHeightA ) );
    const auto addTurned = [&]( const Feature& featureA )
    {
        Specs specs = featureA.specs();
        for( int32 quarter = 0; quarter < 4; ++quarter, specs.rollBy( 90 ) )
        {
            if( !( specs.rollOverlap( rollStartA, std::max( rollRangeA, 1.0f ) ) > 0.01f ) )
                continue;
            const ert_TmplPtr<Feature> channel = ebs_as<Feature>( featureA.clone() );
            channel->roll( float( 90 * quarter ) );
            if( channel->patchWidth() > patchWidthA || channel->patchHeight() > patchHeightA )
                refuse( "patch size mismatch" );
            workE->channels.push_back( channel );
        }
    };
    for( int32 i = 0; i < featureListE.size(); ++i )
    {
        const Feature& feature = this->feature( i );
        if( feature.patchWidth() != patchWidth() || feature.patchHeight() != patchHeight() )
            refuse( "inconsistent feature patch size" );
        addTurned( feature );
        if( feature.specs().pan == 0 )
            continue;
        const ert_TmplPtr<Feature> mirrored = ebs_as<Feature>( feature.clone() );
        mirrored->mirror( 0 );
        addTurned( *mirrored );
    }
}

template<class Feature>
void vde_ChannelArr<Feature>::reduceStages( int32 countA ) const
{
    for( const ert_TmplPtr<Feature>& channel : workE->channels )
        channel->activeStages( std::max( channel->stages() - countA, 1 ) );
}

template<class Feature>
int32 vde_ChannelArr<Feature>::preEvaluate( const Patch& patchA, float minVarianceA ) const
{
    const float invDev = vde_invDev( patchA, workE->invArea, minVarianceA );
    workE->selection.clear();
    if( invDev == 0 )
        return 0;
    for( int32 number = 0; number < size(); ++number )
        if( ( *this )[number].evaluate( patchA, invDev ) >= 0 )
            workE->selection.push_back( number );
    return int32( workE->selection.size() );
}

template<class Feature>
void vde_ChannelArr<Feature>::selectCovered( const vde_ChannelArr& preA ) const
{
    const auto covers = [&]( int32 preNumberA, const Specs& specsA )
    {
        const Specs& pre = preA[preNumberA].specs();
        for( const int32 turn : { -360, 0, 360 } ) // -175 degrees are near to 175
            if( pre.covers( specsA.tilt, specsA.pan, specsA.roll + float( turn ), 0.1f ) )
                return true;
        return false;
    };
    workE->selection.clear();
    for( int32 number = 0; number < size(); ++number )
        for( const int32 preNumber : preA.workE->selection )
            if( covers( preNumber, ( *this )[number].specs() ) )
            {
                workE->selection.push_back( number );
                break;
            }
}
