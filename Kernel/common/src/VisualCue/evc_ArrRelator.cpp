#include "evc_ArrRelator.h"

#include "ebs_Fields.h"
#include "ebs_FloatArr.h"
#include "ebs_ObjectCollection.h"

void evc_ArrRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

void evc_ArrRelator::sim( const evc_Cue& cueA, const ebs_ObjectCollection& cueArrA, ebs_FloatArr& simArrA ) const
{
    simArrA.size( cueArrA.size() );
    for( int32 i = 0; i < simArrA.size(); ++i )
        simArrA[i] = cueA.sim( evc_cueAt( cueArrA, i ) );
}
