/*
 * Gives pre-cues a getGraph that raises an error unless overridden, and lets a creator make an
 * object of the class it names before its own createPreCue fills it.
 */
#include "evc_PreCue.h"

void evc_PreCue::getGraph( egp_SpatialGraph& ) const
{
    ert_raiseError( "%s:\nFunction is not available in %s",
                    "virtual void evc_PreCue::getGraph( egp_SpatialGraph& graphA ) const", classId().name() );
}

ebs_ObjectRef evc_PreCueCreator::createPreCue( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                                               int32 idA ) const
{
    ebs_ObjectRef preCue( preCueClassId() );
    createPreCue( imageA, graphA, idA, preCue.object<evc_PreCue>() );
    return preCue;
}
