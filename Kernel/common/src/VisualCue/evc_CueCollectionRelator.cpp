#include "evc_CueCollectionRelator.h"

#include "ebs_FloatArr.h"

ebs_FloatArr& evc_CueCollectionRelator::simArr( const evc_Cue& probeA, const evc_CueCollection& collectionA,
                                                ebs_FloatArr& simArrA ) const
{
    simArrA.size( collectionA.count() );
    for( int32 i = 0; i < simArrA.size(); ++i )
        simArrA[i] = probeA.sim( collectionA.cue( i ) );
    return simArrA;
}

ebs_FloatArr& evc_CueCollectionRelator::simArrIgnoreId() const
{
    ert_raiseNotImplementedError( "ebs_FloatArr& evc_CueCollectionRelator::simArrIgnoreId(): not available in %s",
                                  classId().name() );
}
