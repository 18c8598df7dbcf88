/*
 * Finds left and right partners among named identifiers, on the strength of their names alone.
 */
#include "vlf_Mirror.h"

int32 vlf_mirrorId( const ebs_IntAssoc& assocA, int32 idA )
{
    ebs_String name;
    int32 place, id = idA;
    // id starts as idA and stays so unless key() finds the mirrored name.
    if( assocA.string( idA, name ) && ( name.find( "Left", place ) || name.find( "Right", place ) ) )
        assocA.key( vde_mirrorName( name, "int32 vlf_mirrorId( const ebs_IntAssoc& assocA, int32 idA )", "identifier" ),
                    id );
    return id;
}

ebs_IntArr vlf_leftRightIdMap( const ebs_IntAssoc& assocA )
{
    return vde_leftRightIdMap( assocA, "ebs_IntArr vlf_leftRightIdMap( const ebs_IntAssoc& assocA )", "indentifier" );
}
