#pragma once

#include "ebs_ObjectCollection.h"
#include "ert_TmplList.h"

// References to the elements of a list hold while others come and go.
class ebs_ObjectList : public ebs_ObjectCollection, public ert_TmplList<ebs_ObjectRef>
{
    K_OBJECT( ebs_ObjectList, ebs_ObjectCollection )
    ebs_ObjectList() = default;
    explicit ebs_ObjectList( const ebs_Object& objectA ) { *this = objectA; }

    bool operator==( const ebs_Object& objectA ) const override;
    esm_InStream& read( esm_InStream& inA ) override; // any object that can be converted, or names of files
    void fields( ebs_Fields& f ) override;
    ebs_Object& copy( const ebs_Object& objectA ) override;
    void free() override { clear(); }

    using ert_TmplList<ebs_ObjectRef>::size;
    int32 size() const override { return ert_TmplList::size(); }
    using ebs_ObjectCollection::index;
    int32 index( const ebs_Object& objectA ) const override;

    using ert_TmplList<ebs_ObjectRef>::append;
    ebs_Object& append( const ebs_Object& objectA ) { return append() = objectA; } // a copy of it
    void assign( const ebs_ObjectCollection& collectionA, ebs_AssignMode modeA );
    void share( const ebs_ObjectCollection& collectionA ) { assign( collectionA, ebs_SHARE ); }

protected:
    bool convert( const ebs_Object& objectA );
    ebs_Object* element( int32 positionA ) const override { return ( *this )[positionA].pointer(); }
    ebs_Object& setElement( int32 positionA, const ebs_Object& objectA ) override;
};

// A list whose objects may stand in files, each loaded when it is first asked for.
class ebs_ObjectFList : public ebs_ObjectCollection, public ert_TmplList<ebs_ObjectFRef>
{
    K_OBJECT( ebs_ObjectFList, ebs_ObjectCollection )
    ebs_ObjectFList() = default;
    explicit ebs_ObjectFList( const ebs_Object& objectA ) { *this = objectA; }

    bool operator==( const ebs_Object& objectA ) const override;
    esm_InStream& read( esm_InStream& inA ) override; // any object that can be converted, or names of files
    void fields( ebs_Fields& f ) override;
    ebs_Object& copy( const ebs_Object& objectA ) override;
    void collectivate() override;
    void free() override { clear(); }

    using ert_TmplList<ebs_ObjectFRef>::size;
    int32 size() const override { return ert_TmplList::size(); }
    ebs_ObjectPtr objectPtr( int32 indexA ) const override; // loads without keeping

protected:
    bool convert( const ebs_Object& objectA );
    ebs_Object* element( int32 positionA ) const override { return ( *this )[positionA].pointer().object(); }
    ebs_Object& setElement( int32 positionA, const ebs_Object& objectA ) override;
    void unloadElement( int32 positionA, bool recursiveA ) override;
};
