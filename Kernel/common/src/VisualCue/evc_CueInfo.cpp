#include "evc_CueInfo.h"

#include "ebs_Fields.h"
#include "ebs_ObjectCollection.h"
#include "evc_Cue.h"

void evc_CueInfo::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "in cluster id =     ", inClusterId );
            f( "in repel id =       ", inRepelId );
            f( "in attract id =     ", inAttractId );
            f( "out cluster id =    ", outClusterId );
            f( "out confidence =    ", outConfidence );
        } );
}

evc_CueInfoArr::evc_CueInfoArr( const ebs_ObjectCollection& cueArrA, const ebs_IntArr& idArrA )
{
    size( cueArrA.size() );
    convertCuePtrFrom( cueArrA );
    convertInClusterIdFrom( idArrA );
}

void evc_CueInfoArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block( [&] { f.list( *this ); } );
}

static void checkSizes( bool doFitA, const char* functionA )
{
    if( !doFitA )
        ert_raiseError( "%s:\nsize mismatch", functionA );
}

void evc_CueInfoArr::convertCuePtrFrom( const ebs_ObjectCollection& cueArrA )
{
    checkSizes( cueArrA.size() == size(),
                "void evc_CueInfoArr::convertCuePtrFrom( const ebs_ObjectCollection& cueArrA )" );
    for( int32 i = 0; i < size(); ++i )
        ( *this )[i].cue = &evc_cueAt( cueArrA, i );
}

void evc_CueInfoArr::convertInClusterIdFrom( const ebs_IntArr& idArrA )
{
    checkSizes( idArrA.size() == size(), "void evc_CueInfoArr::convertInClusterIdFrom( const ebs_IntArr& idArrA )" );
    for( int32 i = 0; i < size(); ++i )
        ( *this )[i].inClusterId = int64( idArrA[i] ) + 1;
}

void evc_CueInfoArr::convertOutClusterIdTo( ebs_IntArr& idArrA ) const
{
    checkSizes( idArrA.size() >= size(), "void evc_CueInfoArr::convertOutClusterIdTo( ebs_IntArr& idArrA ) const" );
    for( int32 i = 0; i < size(); ++i )
        idArrA[i] = int32( ( *this )[i].outClusterId ) - 1;
}

int32 evc_CueInfoArr::countUnassigned() const
{
    return int32( std::count_if( begin(), end(),
                                 []( const evc_CueInfo& infoA )
                                 { return infoA.inClusterId == 0 && infoA.outClusterId != 0; } ) );
}
