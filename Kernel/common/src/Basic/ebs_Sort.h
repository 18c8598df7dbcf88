#pragma once

#include "ebs_IntArr.h"

#include <functional>
#include <tuple>
#include <utility>

enum ebs_SortOrder : int32
{
    ebs_ASCENDING,
    ebs_DESCENDING
};

// What a sort moves: the keys alone, or each with the index that belongs to it.
template<class Key>
struct ebs_Keys
{
    using Item = Key;
    static const Key& key( const Item& itemA ) { return itemA; }
    Item get( int32 indexA ) const { return keys[indexA]; }
    void set( int32 indexA, const Item& itemA ) const { keys[indexA] = itemA; }

    Key* keys;
};
template<class Key>
struct ebs_IndexedKeys
{
    using Item = std::pair<Key, int32>;
    static const Key& key( const Item& itemA ) { return itemA.first; }
    Item get( int32 indexA ) const { return { keys[indexA], indexes[indexA] }; }
    void set( int32 indexA, const Item& itemA ) const { std::tie( keys[indexA], indexes[indexA] ) = itemA; }

    Key* keys;
    int32* indexes;
};

// Lets the item sink from a free position to where no child is greater.
template<class Items, class Greater>
void ebs_siftDown( const Items& itemsA, int32 sizeA, int32 positionA, const typename Items::Item& itemA,
                   const Greater& greaterA )
{
    int32 position = positionA;
    for( int32 child; ( child = 2 * position + 1 ) < sizeA; position = child )
    {
        if( child + 1 < sizeA && greaterA( itemsA.keys[child + 1], itemsA.keys[child] ) )
            ++child;
        if( !greaterA( itemsA.keys[child], Items::key( itemA ) ) )
            break;
        itemsA.set( position, itemsA.get( child ) );
    }
    itemsA.set( position, itemA );
}

// Heap sort. It is not stable, and rankings that were stored hang on how it leaves equal keys: its steps must stay.
template<class Items, class Greater>
void ebs_heapSort( const Items& itemsA, int32 sizeA, const Greater& greaterA )
{
    if( sizeA < 2 )
        return;
    for( int32 i = ( sizeA - 1 ) / 2; i >= 0; --i )
        ebs_siftDown( itemsA, sizeA, i, itemsA.get( i ), greaterA );
    for( int32 last = sizeA - 1; last > 0; --last )
    {
        const auto item = itemsA.get( last );
        itemsA.set( last, itemsA.get( 0 ) );
        ebs_siftDown( itemsA, last, 0, item, greaterA );
    }
}

// Other orders than the two leave the items as they are.
template<class Items>
void ebs_sort( const Items& itemsA, int32 sizeA, int32 orderA )
{
    if( orderA == ebs_ASCENDING )
        ebs_heapSort( itemsA, sizeA, std::greater<>() );
    if( orderA == ebs_DESCENDING )
        ebs_heapSort( itemsA, sizeA, std::less<>() );
}

// Sorts the keys and tells where each of them was.
template<class Key>
ebs_IntArr ebs_sortIndex( ert_TmplArr<Key>& keysA, int32 orderA )
{
    ebs_IntArr indexes;
    indexes.size( keysA.size() );
    indexes.fillIndex();
    ebs_sort( ebs_IndexedKeys<Key>{ keysA.data(), indexes.data() }, keysA.size(), orderA );
    return indexes;
}
