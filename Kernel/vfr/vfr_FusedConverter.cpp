/*
 * Runs the attached converters one after another on the same carrier and stores their cues as one
 * fused cue, in the order of the list. The first converter without a cue ends the work, and
 * nothing fused is stored.
 */
#include "vfr_FusedConverter.h"

#include "ebs_Fields.h"
#include "vde_ModuleParts.h"
#include "vfr_FusedCue.h"
#include "vfr_ModuleParts.h"

void vfr_FusedConverter::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 100 );
    f( "converter list = ", convertersE );
}

void vfr_FusedConverter::inProcess() const
{
    // Read before the loop, since converters change the approval and each one has to start from
    // the same state.
    const bool isApproved = dcr().isApproved();
    vfr_FusedCue fused;
    fused.cueArr.size( convertersE.size() );
    for( int32 i = 0; i < convertersE.size(); ++i )
    {
        auto& converter =
            vde_attached<epi_Module>( convertersE[i], "converter", "void vfr_FusedConverter::inProcess() const" );
        const auto cue = vfr_convert( dcr(), converter, isApproved );
        if( !cue )
            return;
        fused.cueArr[i] = *cue;
    }
    vfr_storeCue( dcr(), fused );
}
