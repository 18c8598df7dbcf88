/*
 * Implements what collections have in common using only size(), at() and the virtual hooks, so it
 * serves whatever container holds the elements. The loops go by position, and empty places are
 * valid throughout.
 */
#include "ebs_ObjectCollection.h"

#include "ebs_ObjectCopies.h"

void ebs_ObjectCollection::collectivate()
{
    for( int32 i = 0; i < size(); ++i )
        if( ebs_Object* const object = at( i ) )
            object->collectivate();
}

const ebs_ClassId& ebs_ObjectCollection::classAt( int32 positionA ) const
{
    const ebs_Object* const object = at( positionA );
    // An empty place gets a class record too, so index() and count() need no test for null.
    return object ? object->classId() : ebs_classIdRecord( 0 );
}

int32 ebs_ObjectCollection::index( const ebs_ClassId& cidA, int32 numberA ) const
{
    int32 i = 0;
    // numberA counts the matches to skip, and left drops only at a match. For kinds A, B, A and
    // numberA 1, the first A lowers it to 0 and the second ends the loop at 2.
    for( int32 left = numberA; i < size(); ++i )
        if( classAt( i ).isKindOf( cidA ) && left-- == 0 )
            break;
    return i;
}

int32 ebs_ObjectCollection::index( const ebs_Object& ) const
{
    ert_raiseNotImplementedError(
        "int32 ebs_ObjectCollection::index( const ebs_Object& ) const: function is not implemented in %s",
        classId().name() );
}

int32 ebs_ObjectCollection::count( const ebs_ClassId& cidA ) const
{
    int32 sum = 0;
    for( int32 i = 0; i < size(); ++i )
        sum += classAt( i ).isKindOf( cidA );
    return sum;
}

void ebs_ObjectCollection::unloadElement( int32 positionA, bool recursiveA )
{
    // Drops nothing by itself; it only passes the request on to a collection at this place, and
    // does nothing when not recursive.
    auto* const inner = recursiveA ? ebs_as<ebs_ObjectCollection>( at( positionA ) ) : nullptr;
    for( int32 i = 0; inner && i < inner->size(); ++i )
        inner->unloadElement( i, true );
}

bool ebs_ObjectCollection::holdsEqual( const ebs_ObjectCollection* otherA ) const
{
    // Only the places of this collection are compared, so two elements can equal the first two of
    // three, but not the other way round.
    if( !otherA || otherA->size() < size() )
        return false;
    for( int32 i = 0; i < size(); ++i )
    {
        const ebs_Object* const object = at( i );
        const ebs_Object* const other = otherA->at( i );
        // Two objects are compared by value; otherwise the pointers are equal only if both places
        // are empty.
        if( object && other ? *object != *other : object != other )
            return false;
    }
    return true;
}

ebs_ObjectPtr ebs_deepCopy( const ebs_Object* objectA )
{
    ebs_ObjectPtr copy;
    // The copy has the source's actual class, whose own copy() decides how deep it goes; null
    // gives an empty pointer.
    if( objectA )
        copy.create( objectA->classId() )->copy( *objectA );
    return copy;
}
