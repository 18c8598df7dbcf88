#pragma once

#include "ebs_ObjectRef.h"

enum ebs_AssignMode : int32
{
    ebs_CLONE, // each element holds a copy of the other's object
    ebs_SHARE  // both hold the same objects
};

// Objects of any class in places that may be empty; an empty one is of ebs_NoClass and equals empty ones only. An index
// is a place, except in an ebs_ObjectSet, where it is an id. What takes any collection goes by at() and size().
class ebs_ObjectCollection : public ebs_Object
{
    K_OBJECT( ebs_ObjectCollection )
    void collectivate() override;

    virtual int32 size() const = 0;
    const ebs_Object* at( int32 positionA ) const { return element( positionA ); }
    ebs_Object* at( int32 positionA ) { return element( positionA ); }

    const ebs_Object* object( int32 indexA ) const { return at( position( indexA ) ); }
    ebs_Object* object( int32 indexA ) { return at( position( indexA ) ); }
    virtual ebs_ObjectPtr objectPtr( int32 indexA ) const { return element( position( indexA ) ); }
    const ebs_ClassId& classId( int32 indexA ) const { return classAt( position( indexA ) ); }
    ebs_Object& set( int32 indexA, const ebs_Object& objectA ) { return setElement( position( indexA ), objectA ); }

    int32 index( const ebs_ClassId& cidA, int32 numberA = 0 ) const; // of the first of that kind; size() when none
    virtual int32 index( const ebs_Object& objectA ) const;          // of that very object
    int32 count( const ebs_ClassId& cidA ) const;                    // of objects of that kind

    // Drops an object that can be loaded again, or those in it.
    void unload( int32 indexA, bool recursiveA ) { unloadElement( position( indexA ), recursiveA ); }

protected:
    virtual ebs_Object* element( int32 positionA ) const = 0;
    virtual ebs_Object& setElement( int32 positionA, const ebs_Object& objectA ) = 0;
    virtual void unloadElement( int32 positionA, bool recursiveA );
    virtual int32 position( int32 indexA ) const { return indexA; }
    const ebs_ClassId& classAt( int32 positionA ) const;
    bool holdsEqual( const ebs_ObjectCollection* otherA ) const; // which may hold more
};
