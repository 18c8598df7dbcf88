#include "vcv_ScoredCue.h"

#include "ebs_Fields.h"
#include "evc_Relator.h"

void vcv_ScoredCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "cue ref = ", cueRefE );
            f( "score =   ", scoreE );
        } );
}

float vcv_ScoredCue::sim( const evc_Cue& cueA, const evc_Relator& relatorA ) const
{
    const auto* const scored = ebs_as<vcv_ScoredCue>( &cueA );
    return relatorA.sim( cueRefE.object<evc_Cue>(), scored ? scored->cueRefE.object<evc_Cue>() : cueA );
}
