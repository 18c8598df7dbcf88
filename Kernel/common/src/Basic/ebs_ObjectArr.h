/*
 * Joins the collection interface to an array of references, so that code knowing only
 * ebs_ObjectCollection can work on it through at() and size(). The specialized assignment must
 * stand before the class, whose defaulted assignment uses it.
 */
#pragma once

#include "ebs_ObjectCollection.h"
#include "ert_TmplArr.h"

class ebs_IntArr;

// The old elements go last: the other array may belong to one of them.
template<>
inline ert_TmplArr<ebs_ObjectRef>& ert_TmplArr<ebs_ObjectRef>::operator=( const ert_TmplArr& otherA )
{
    if( &otherA == this )
        return *this;
    // Nothing in this array changes before the swap; the old elements are released with this local
    // one.
    ert_TmplArr copy;
    copy.size( otherA.sizeE );
    std::copy_n( otherA.dataE, otherA.sizeE, copy.dataE );
    swap( copy );
    return *this;
}

class ebs_ObjectArr : public ebs_ObjectCollection, public ert_TmplArr<ebs_ObjectRef>
{
    K_OBJECT( ebs_ObjectArr, ebs_ObjectCollection )
    ebs_ObjectArr() = default;
    // Goes through the assignment from any object: an array is copied, an ebs_ObjectList
    // converted, and others are refused.
    explicit ebs_ObjectArr( const ebs_Object& objectA ) { *this = objectA; }
    ebs_ObjectArr( const ebs_ObjectCollection& collectionA, ebs_AssignMode modeA ) { assign( collectionA, modeA ); }

    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    ebs_Object& copy( const ebs_Object& objectA ) override;
    void free() override { clear(); }

    using ert_TmplArr<ebs_ObjectRef>::size; // shrunk and grown again, the old elements are back
    // Answers the collection's pure virtual size() with that of the array.
    int32 size() const override { return ert_TmplArr::size(); }

    void assign( const ebs_ObjectCollection& collectionA, ebs_AssignMode modeA );
    void share( const ebs_ObjectCollection& collectionA ) { assign( collectionA, ebs_SHARE ); }
    void select( const ebs_ObjectCollection& collectionA, const ebs_IntArr& indexArrA, ebs_AssignMode modeA );
    void create( const ebs_ClassId& cidA ); // a new object in each place

protected:
    // Not virtual: ebs_assign() gets it as &C::convert and calls it only for a class that declares
    // its own, so a derived class does not inherit the conversion.
    bool convert( const ebs_Object& objectA );
    // Gives a changeable object even from a const array; the const at() adds the const again.
    ebs_Object* element( int32 positionA ) const override { return ( *this )[positionA].pointer(); }
    ebs_Object& setElement( int32 positionA, const ebs_Object& objectA ) override;
};
