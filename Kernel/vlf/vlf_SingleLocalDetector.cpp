#include "vlf_SingleLocalDetector.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "egp_GraphMerger.h"
#include "eim_Scaling.h"
#include "ets_ScalarMap.h"
#include "vde_ImageTrafo.h"

void vlf_SingleLocalDetector::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "image trafo = ", imageTrafoE );
    f( "feature =     ", featureE );
    f( "stage base =  ", stageBaseE );
    f( "min scale =   ", minScaleE );
    f( "max scale =   ", maxScaleE );
    f( "scale step =  ", scaleStepE );
    f( "stride =      ", strideE );
    f.optional( "dense stage drop = ", denseStageDropE );
    f( "ref graph =    ", refGraphE );
    f.optional( "graph merger = ", graphMergerE );
    f( "conf map =     ", confMapE );
}

static constexpr const char* PROCESS =
    "float vlf_SingleLocalDetector::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA, "
    "egp_SpatialGraph& outGraphA ) const )";

float vlf_SingleLocalDetector::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                                        egp_SpatialGraph& outGraphA ) const
{
    const auto* const trafo = imageTrafoE.as<vde_ImageTrafo>();
    const auto* const feature = featureE.as<vlf_Feature>();
    if( !trafo )
        ert_raiseError( "%s:\nmissing or invalid image trafo", PROCESS );
    if( !feature )
        ert_raiseError( "%s:\nmissing or invalid feature", PROCESS );
    if( confMapE && !confMapE.as<ets_ScalarOperator>() )
        ert_raiseError( "%s:\ninvalid confidence map", PROCESS );

    egp_SpatialGraph normalised;
    trafo->process( imageA, inGraphA, workE->image, normalised );
    const ets_Float2DAlt alt = egp_alt2D( normalised, inGraphA, ets_RIGID );
    const Votes votes = scanScales( *feature );
    const double share = votes.weight > 0 ? 1 / votes.weight : 1;
    const auto scale = float( std::exp( share * votes.logScale ) );
    const auto confidence = float( votes.weight / double( std::max<int64>( votes.count, 1 ) ) );

    egp_SpatialGraph found = refGraphE.object<egp_SpatialGraph>();
    found.scale( scale, {}, found );
    found.translate( { float( votes.x * share ) - scale * float( feature->patchWidth() ) / 2,
                       float( votes.y * share ) - scale * float( feature->patchHeight() ) / 2, 0 } );
    found.map( alt );
    if( graphMergerE )
        graphMergerE.object<egp_GraphMerger>().merge( inGraphA, found, outGraphA );
    else
        outGraphA = found;
    return confMapE ? confMapE.object<ets_ScalarOperator>().map( confidence ) : confidence;
}

vlf_SingleLocalDetector::Votes vlf_SingleLocalDetector::scanScales( const vlf_Feature& featureA ) const
{
    // Such settings only come from damaged data.
    if( minScaleE < maxScaleE && !( minScaleE >= 0.1f && scaleStepE >= 1.01f && strideE > 0 ) )
        ert_raiseError( "%s:\na search from scale %g in steps of %g, with a stride of %i, never ends", PROCESS,
                        double( minScaleE ), double( scaleStepE ), strideE );
    Work& work = *workE;
    Votes votes;
    float halved = 1;
    for( float scale = minScaleE; scale < maxScaleE; scale *= scaleStepE )
    {
        for( ; scale > 2 * halved; halved *= 2 )
            eim_halve( work.image );
        eim_resample( work.image, scale / halved, work.scaled, work.rowBuffer );
        const double before = votes.weight;
        scan( featureA, scale, votes );
        votes.logScale += ( votes.weight - before ) * std::log( scale );
    }
    return votes;
}

void vlf_SingleLocalDetector::scan( const vlf_Feature& featureA, float scaleA, Votes& votesA ) const
{
    vlf_Patch patch;
    patch.attach( workE->scaled, workE->sums, workE->squares );
    patch.width = featureA.patchWidth();
    patch.height = featureA.patchHeight();
    const int32 stages = featureA.activeStages();
    const auto missing = [&]( int32 xA, int32 yA )
    {
        patch.moveTo( xA, yA );
        vlf_Opinion opinion = vlf_Feature::unjudged();
        featureA.evaluate( patch, opinion );
        const int32 missing = opinion.missing( stages );
        const double weight = opinion.confidence * std::pow( stageBaseE, missing );
        votesA.weight += weight;
        votesA.x += weight * scaleA * ( xA + patch.width / 2.0 );
        votesA.y += weight * scaleA * ( yA + patch.height / 2.0 );
        ++votesA.count;
        return missing;
    };

    const int32 reach = strideE / 2;
    for( int32 y = reach; y <= patch.imgHeight - patch.height - reach; y += strideE )
        for( int32 x = reach; x <= patch.imgWidth - patch.width - reach; x += strideE )
            if( missing( x, y ) <= denseStageDropE && reach > 0 )
                for( int32 i = 0; i < 9; ++i )
                    if( i != 4 )
                        missing( x + i % 3 - 1, y + i / 3 - 1 );
}
