#pragma once

#include "ebs_KeyedObjects.h"

// Objects under numbers. The getters convert the scalar objects of the library.
class ebs_ObjectISet : public ebs_KeyedObjects<int64>
{
    K_OBJECT( ebs_ObjectISet, ebs_ObjectArr )
    using ebs_KeyedObjects<int64>::operator=;
    void fields( ebs_Fields& f ) override;

    int32 toInt32( int64 idA ) const;
    int32 indexedToInt32( int32 indexA ) const; // by position
    double indexedToDouble( int32 indexA ) const;

protected:
    bool convert( const ebs_Object& objectA ); // adds what an ebs_ObjectSet holds
};

// The same under names, which must not hold a double quote.
class ebs_ObjectSSet : public ebs_KeyedObjects<ebs_String>
{
    K_OBJECT( ebs_ObjectSSet, ebs_ObjectArr )
    using ebs_KeyedObjects<ebs_String>::operator=;
    void fields( ebs_Fields& f ) override;
    using ebs_ObjectArr::assign;
    void assign( const ebs_ObjectSSet& otherA ); // entries under other names stay

    double toDouble( const ebs_String& stringA ) const;
    float toFloat( const ebs_String& stringA ) const;
    bool toBool( const ebs_String& stringA ) const;
    const ebs_String& toString( const ebs_String& stringA ) const;
};
