/*
 * Reads and writes the carried object after a version number.
 */
#include "evc_ObjectCue.h"

#include "ebs_Fields.h"

void evc_ObjectCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "obj ref = ", objectRef );
}
