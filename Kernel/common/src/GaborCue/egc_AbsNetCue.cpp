/*
 * Scores a jet by the answer of a network to its magnitudes. An egc_AbsCue goes to the network
 * directly, while the magnitudes of an egc_APhCue are first taken out into magnitudesE.
 */
#include "egc_AbsNetCue.h"

#include "ebs_Fields.h"
#include "egc_createTrafo.h"
#include "egc_JetCue.h"
#include "enn_Net.h"

void egc_AbsNetCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "gabor param = ", gaborParam );
    f( "net ref =     ", net );
}

ebs_ObjectPtr egc_AbsNetCue::createTrafo( int32 precisionA ) const
{
    return egc_createTrafo( egc_AbsCue::record(), gaborParam, precisionA );
}

float egc_AbsNetCue::sim( const evc_Cue& cueA ) const
{
    const auto& network = net.object<enn_Net>();
    if( const auto* const cue = ebs_as<egc_AbsCue>( &cueA ) )
        return network.recallActivity( cue->jet );
    const auto* const cue = ebs_as<egc_APhCue>( &cueA );
    if( !cue )
        ert_raiseError( "float egc_AbsNetCue::sim( const evc_Cue& cueA ) const: cannot compare %s to %s",
                        classId().name(), cueA.classId().name() );
    magnitudesE->import( cue->jet );
    return network.recallActivity( *magnitudesE );
}

void egc_AbsNetCueArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "gabor param = ", gaborParamE );
    f( "net arr = ", netArrE );
}

ebs_ObjectPtr egc_AbsNetCueArr::createTrafo( int32 precisionA ) const
{
    return egc_createTrafo( egc_AbsCue::record(), gaborParamE, precisionA );
}

void egc_AbsNetCueArr::setup( int32 countA, const egc_GaborParam& gaborParamA )
{
    netArrE.clear();
    netArrE.size( countA );
    gaborParamE = gaborParamA;
    // Without this, cue() would keep the old parameters if the new ones had the same size.
    viewE.clear();
}

const egc_AbsNetCue& egc_AbsNetCueArr::cue( int32 indexA ) const
{
    egc_AbsNetCue& view = *viewE;
    if( view.gaborParam.size() != gaborParamE.size() )
        view.gaborParam = gaborParamE;
    // Shares the network instead of copying it. The next call turns the same view to another
    // network, so a caller who needs two cues at once must copy the first.
    view.net.share( netArrE[indexA].pointer() );
    return view;
}
