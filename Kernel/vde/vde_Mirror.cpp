#include "vde_Mirror.h"

#include "egp_SpatialGraph.h"
#include "vde_Pose.h"

ebs_String vde_mirrorName( const ebs_String& nameA, const char* functionA, const char* useA )
{
    int32 place;
    if( nameA.find( "####", place ) )
        ert_raiseError( "%s:\npartial string '####' is used as %s in node registry", functionA, useA );
    ebs_String name = nameA;
    name.replace( "Left", "####" );
    name.replace( "Right", "Left" );
    name.replace( "####", "Right" );
    return name;
}

ebs_IntArr vde_leftRightIdMap( const ebs_IntAssoc& assocA, const char* functionA, const char* useA )
{
    ebs_IntArr pairs;
    for( int32 i = 0; i < assocA.size(); ++i )
    {
        const auto& [name, left] = assocA[i];
        int32 place, right;
        if( !name.find( "Left", place ) || !assocA.key( vde_mirrorName( name, functionA, useA ), right ) )
            continue;
        if( !pairs.contains( left ) )
        {
            pairs.append( left );
            pairs.append( right );
        }
        else if( !pairs.contains( right ) )
            ert_raiseError( "%s:\nid mismatch (%i, %i)", functionA, left, right );
    }
    return pairs;
}

void vde_mirrorNodeIds( egp_SpatialGraph& graphA, const ebs_IntArr& pairsA )
{
    for( int32 i = 0; i < graphA.nodeCount(); ++i )
    {
        const int32 place = pairsA.index( graphA.node( i ).id );
        if( place < pairsA.size() )
            graphA.node( i ).id = pairsA[place ^ 1];
    }
    vde_poseFlipYaw( graphA.principalMat, 0 );
}
