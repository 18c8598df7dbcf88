/*
 * Reads and writes an id with its cue; convert takes in any cue, leaves the id alone and refuses
 * other objects.
 */
#include "evc_IdCue.h"

#include "ebs_Fields.h"

void evc_IdCue::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED );
    f( "id = ", idE );
    f( "cue collection ref = ", cueE );
}

bool evc_IdCue::convert( const ebs_Object& objectA )
{
    const auto* const cue = ebs_as<evc_Cue>( &objectA );
    if( cue )
        cueE = *cue;
    return cue;
}
