#pragma once

#include "ebs_Object.h"
#include "ebs_String.h"

#include <vector>

// Numbers and their names. Either may occur more than once; what was added last is found.
class ebs_IntAssoc : public ebs_Object
{
    K_OBJECT( ebs_IntAssoc )
    void fields( ebs_Fields& f ) override;
    void free() override;

    void add( const ebs_String& textA, int32 keyA );
    bool key( const ebs_String& textA, int32& keyA ) const; // false when there is no such name
    bool string( int32 keyA, ebs_String& textA ) const;

    struct Pair
    {
        ebs_String text;
        int32 key;
    };
    int32 size() const { return int32( pairsE.size() ); }
    const Pair& operator[]( int32 indexA ) const { return pairsE[byTextE[indexA]]; } // in the order of the names

private:
    using Order = std::vector<int32>; // indexes of the pairs
    Order::const_iterator find( const ebs_String& textA ) const;
    Order::const_iterator find( int32 keyA ) const;
    Order storedOrder() const;
    void writePairs( esm_OutStream& outA ) const;
    void readPairs( esm_InStream& inA );
    void readBinaryPairs( esm_InStream& inA );

    std::vector<Pair> pairsE;
    Order byTextE;
    Order byKeyE;
};
