/*
 * Gets a similarity from the relator, or from the scalar map applied to the relator's vector, then
 * adds the offset and multiplies by the factor, in that order.
 */
#include "vfr_ScalarMapRelator.h"

#include "ebs_Fields.h"
#include "ets_ScalarMap.h"

void vfr_ScalarMapRelator::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "relator = ", relatorE );
    f( "scl map = ", scalarMapE );
    // Records of 1.00 end here; offset and factor keep their values, 0 and 1 in a new object.
    if( version < 101 )
        return;
    f( "sim offset = ", simOffsetE );
    f( "sim factor = ", simFactorE );
}

float vfr_ScalarMapRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    const evc_Relator plain;
    const evc_Relator& relator = relatorE ? relatorE.object<evc_Relator>() : plain;
    float sim = 0;
    if( scalarMapE )
    {
        relator.vec( cue1A, cue2A, *vecE );
        sim = scalarMapE.object<ets_ScalarMap>().map( *vecE );
    }
    else
        sim = relator.sim( cue1A, cue2A );
    return ( sim + simOffsetE ) * simFactorE;
}
