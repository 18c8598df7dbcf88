#include "vcv_CueCreator.h"

#include "evc_Cue.h"

ebs_ObjectRef vcv_CueCreator::create( const eim_Image& imageA, const egp_SpatialGraph& graphA, float scoreA ) const
{
    ebs_ObjectRef cue( cueClassId() );
    process( imageA, graphA, scoreA, cue.object<evc_Cue>() );
    return cue;
}
