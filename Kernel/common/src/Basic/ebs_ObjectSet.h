#pragma once

#include "ebs_ObjectCollection.h"
#include "ert_TmplList.h"

// Objects under ids of their own, in ascending order. References to the elements hold while others come and go.
class ebs_ObjectSet : public ebs_ObjectCollection
{
    K_OBJECT( ebs_ObjectSet, ebs_ObjectCollection )
    ebs_ObjectSet() = default;
    explicit ebs_ObjectSet( const ebs_Object& objectA ) { *this = objectA; }

    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    ebs_Object& copy( const ebs_Object& objectA ) override;
    void free() override { elementsE.clear(); }

    int32 size() const override { return elementsE.size(); }
    int32 id( int32 positionA ) const { return elementsE[positionA].id; }
    int32 index( int32 idA ) const; // its position; size() when there is none
    using ebs_ObjectCollection::index;
    bool contains( int32 idA ) const { return index( idA ) < size(); }

    const ebs_ObjectRef& objectRef( int32 idA ) const; // which must be there
    ebs_ObjectRef& objectRef( int32 idA );

    ebs_ObjectRef& set( int32 idA );                         // new ones are empty
    ebs_Object& set( int32 idA, const ebs_Object& objectA ); // assigned to an object of its kind
    ebs_Object& set( int32 idA, const ebs_ClassId& cidA );   // an object of that kind
    template<class T>
    T& set( int32 idA )
    {
        return *ebs_as<T>( &set( idA, T::record() ) );
    }
    int32 addId( int32 idA ); // which must be new, with an empty element; its position
    ebs_ObjectRef& add( int32 idA ) { return elementsE[addId( idA )].object; }
    int32 removeId( int32 idA ); // with its element; the position that it had, -1 when there was none
    void remove( int32 idA ) { removeId( idA ); }
    void share( const ebs_ObjectSet& otherA ); // holds the same objects

protected:
    ebs_Object* element( int32 positionA ) const override { return elementsE[positionA].object.pointer(); }
    ebs_Object& setElement( int32 positionA, const ebs_Object& objectA ) override
    {
        return elementsE[positionA].object = objectA;
    }
    int32 position( int32 idA ) const override;

private:
    struct Element
    {
        int32 id;
        ebs_ObjectRef object;
    };
    int32 place( int32 idA ) const; // of the first id that is not below
    ebs_ObjectRef& insert( int32 placeA, int32 idA );
    void readText( esm_InStream& inA );
    void readBinary( esm_InStream& inA );
    void writeBinary( esm_OutStream& outA ) const;

    ert_TmplList<Element> elementsE;
};

using ebs_ObjectSetPtr = ert_TmplPtr<ebs_ObjectSet>;
