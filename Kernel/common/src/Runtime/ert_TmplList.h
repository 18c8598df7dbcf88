#pragma once

#include "ert_Types.h"

#include <algorithm>
#include <memory>
#include <vector>

// A list whose elements stay where they are while others come and go. Indexes wrap around: -1 is the last element.
template<class T>
class ert_TmplList
{
public:
    ert_TmplList() = default;
    ert_TmplList( const ert_TmplList& otherA ) { *this = otherA; }
    ert_TmplList( ert_TmplList&& otherA ) noexcept { swap( otherA ); }
    ert_TmplList& operator=( const ert_TmplList& otherA )
    {
        if( &otherA == this )
            return *this;
        ert_TmplList copy;
        for( const auto& node : otherA.nodesE )
            copy.append() = *node;
        swap( copy ); // the other list may belong to an old element
        return *this;
    }
    ert_TmplList& operator=( ert_TmplList&& otherA )
    {
        ert_TmplList moved( std::move( otherA ) );
        swap( moved );
        return *this;
    }
    void swap( ert_TmplList& otherA ) { nodesE.swap( otherA.nodesE ); }

    int32 size() const { return int32( nodesE.size() ); }
    void size( int32 sizeA )
    {
        while( size() < sizeA )
            append();
        while( size() > sizeA )
            removeLast();
    }

    T& operator[]( int32 indexA ) { return *nodesE[wrapped( indexA )]; }
    const T& operator[]( int32 indexA ) const { return *nodesE[wrapped( indexA )]; }

    T& insert( int32 indexA )
    {
        const int32 index = indexA == size() ? indexA : wrapped( indexA );
        return **nodesE.insert( nodesE.begin() + index, std::make_unique<T>() );
    }
    T& append() { return insert( size() ); }
    void remove( int32 indexA )
    {
        if( indexA >= 0 && indexA < size() )
            nodesE.erase( nodesE.begin() + indexA );
    }
    void removeLast() { remove( size() - 1 ); }
    void clear() { nodesE.clear(); }

private:
    int32 wrapped( int32 indexA ) const
    {
        const int32 count = std::max( size(), 1 );
        const int32 rest = indexA % count;
        return rest < 0 ? rest + count : rest;
    }

    std::vector<std::unique_ptr<T>> nodesE;
};
