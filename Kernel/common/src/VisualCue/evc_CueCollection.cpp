#include "evc_CueCollection.h"

#include "ebs_FloatArr.h"
#include "ets_Float2DVecArr.h"

void evc_CueCollection::checkCount( int32 leastA ) const
{
    if( count() < leastA )
        ert_raiseError( "evc_CueCollection: there are %i cues in place of %i", count(), leastA );
}

// The mean of what compareA gives for the members and their counterparts.
template<class Compare>
static float meanOfMembers( const evc_CueCollection& arrA, const evc_Cue& cueA, const Compare& compareA )
{
    const auto* const other = ebs_as<evc_CueCollection>( &cueA );
    const int32 count = other ? std::min( arrA.count(), other->count() ) : arrA.count();
    float sum = 0;
    for( int32 i = 0; i < count; ++i )
        sum += compareA( arrA.cue( i ), other ? other->cue( i ) : cueA );
    return count > 0 ? sum / float( count ) : 0;
}

float evc_CueCollection::sim( const evc_Cue& cueA ) const
{
    return meanOfMembers( *this, cueA,
                          []( const evc_Cue& memberA, const evc_Cue& otherA ) { return memberA.sim( otherA ); } );
}

float evc_CueCollection::disp( const evc_Cue& cueA, ets_Float2DVec& vecA ) const
{
    int32 count = 0;
    ets_Float2DVec sum( 0, 0 ), vec;
    const auto compare = [&]( const evc_Cue& memberA, const evc_Cue& otherA )
    {
        const float sim = memberA.disp( otherA, vec );
        sum += vec;
        ++count;
        return sim;
    };
    const float sim = meanOfMembers( *this, cueA, compare );
    vecA = count > 0 ? sum *= float( 1.0 / count ) : sum;
    return sim;
}

ets_Float2DVecArr& evc_CueCollection::disps( const evc_CueCollection& cueArrA, ets_Float2DVecArr& vecArrA,
                                             ebs_FloatArr& simArrA ) const
{
    const int32 size = count();
    cueArrA.checkCount( size );
    vecArrA.size( size );
    simArrA.size( size );
    for( int32 i = 0; i < size; ++i )
        simArrA[i] = cue( i ).disp( cueArrA.cue( i ), vecArrA[i] );
    return vecArrA;
}

ebs_ObjectPtr evc_CueCollection::createTrafo( int32 precisionA ) const
{
    return count() > 0 ? cue( 0 ).createTrafo( precisionA ) : ebs_ObjectPtr();
}
