#pragma once

// How objects are copied from one collection into another.

#include "ebs_ObjectCollection.h"

// A copy whose parts are copies too.
ebs_ObjectPtr ebs_deepCopy( const ebs_Object* objectA );

// Elements taken from any collection. The old ones go last, since the collection may belong to one of them.
template<class Refs>
void ebs_assignRefs( Refs& refsA, const ebs_ObjectCollection& collectionA, ebs_AssignMode modeA )
{
    Refs refs;
    refs.size( collectionA.size() );
    for( int32 i = 0; i < refs.size(); ++i )
        if( modeA == ebs_SHARE )
            refs[i].share( collectionA.objectPtr( i ) );
        else if( const ebs_Object* object = collectionA.at( i ) )
            refs[i] = *object;
    refsA.swap( refs );
}
