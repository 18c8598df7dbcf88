/*
 * Fills, copies, compares and reads an array of object references. The functions differ in what
 * becomes of the objects: copy() makes deep copies, while assign() and select() clone or share as
 * the mode says. New contents are built aside where the source may be tied to the old ones.
 */
#include "ebs_ObjectArr.h"

#include "ebs_Fields.h"
#include "ebs_IntArr.h"
#include "ebs_ObjectCopies.h"
#include "ebs_ObjectList.h"

bool ebs_ObjectArr::operator==( const ebs_Object& objectA ) const
{
    return holdsEqual( ebs_as<ebs_ObjectArr>( &objectA ) );
}

bool ebs_ObjectArr::convert( const ebs_Object& objectA )
{
    const auto* const list = ebs_as<ebs_ObjectList>( &objectA );
    if( list )
        assign( *list, ebs_CLONE );
    return list;
}

void ebs_ObjectArr::fields( ebs_Fields& f )
{
    // Only text being read can have the other form, a bare run of objects closed by "}" if it
    // opened with "{", and by "end_of_list" if not.
    if( !f.reading() || !f.text() || f.in().isNext( "size =" ) )
    {
        f.list( *this );
        return;
    }
    clear();
    ebs_readRefs( f.in(), *this, f.in().accept( "{" ) ? "}" : "end_of_list" );
}

ebs_Object& ebs_ObjectArr::copy( const ebs_Object& objectA )
{
    const auto* const other = ebs_as<ebs_ObjectArr>( &objectA );
    if( !other )
        ebs_refuse( record(), objectA, "copy" );
    // The old elements live in here after the swap, until the function ends, so objectA may belong
    // to one of them.
    ert_TmplArr copies;
    copies.size( other->size() );
    for( int32 i = 0; i < copies.size(); ++i )
        copies[i].share( ebs_deepCopy( other->at( i ) ) );
    swap( copies );
    return *this;
}

ebs_Object& ebs_ObjectArr::setElement( int32 positionA, const ebs_Object& objectA )
{
    ebs_ObjectRef& ref = ( *this )[positionA];
    // With the same class the object is assigned in place and stays the same one for others that
    // hold it.
    if( !ref || ref.get()->classId().id() != objectA.classId().id() )
        return ref = objectA;
    return *ref.get() = objectA;
}

void ebs_ObjectArr::assign( const ebs_ObjectCollection& collectionA, ebs_AssignMode modeA )
{
    if( &collectionA != this )
        ebs_assignRefs<ert_TmplArr>( *this, collectionA, modeA );
}

void ebs_ObjectArr::select( const ebs_ObjectCollection& collectionA, const ebs_IntArr& indexArrA, ebs_AssignMode modeA )
{
    ebs_ObjectArr chosen;
    chosen.size( indexArrA.size() );
    // Shared first and cloned by assign() if wanted. Indices may repeat: 2, 0, 2 gives three
    // places, and collectionA may be this array.
    for( int32 i = 0; i < chosen.size(); ++i )
        chosen[i].share( collectionA.objectPtr( indexArrA[i] ) );
    assign( chosen, modeA );
}

void ebs_ObjectArr::create( const ebs_ClassId& cidA )
{
    // Fills the places there are; the size has to be set before.
    for( ebs_ObjectRef& ref : *this )
        ref.create( cidA );
}
