/*
 * Stores the findings of a way point and prepares it for another place. The object stack is not
 * stored, and it must be empty before a reset.
 */
#include "vlf_WayPoint.h"

#include "ebs_Fields.h"

void vlf_WayPoint::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "pos =        ", pos );
            f( "activity =   ", activity );
            f( "stage =      ", stage );
            f( "status =     ", status );
            f( "confidence = ", confidence );
            f( "l scale =    ", lScale );
            f( "roll =       ", roll );
            f( "tilt =       ", tilt );
            f( "pan =        ", pan );
        } );
}

void vlf_WayPoint::reset( const ets_Float2DVec& posA )
{
    // Comes before the first assignment, so a refused reset leaves the way point unchanged.
    if( objectStack->size() )
        ert_raiseError( "%s:\nattempting to reset while objects are on stack",
                        "void vlf_WayPoint::reset( const ets_Float2DVec& posA )" );
    pos = posA;
    activity = confidence = 0;
    stage = status = 0;
}
