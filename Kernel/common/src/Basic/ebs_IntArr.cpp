/*
 * Converts, selects, sorts and searches arrays of 32-bit integers. Several methods trade in index
 * arrays: sortIndex() and the index...() methods make them, select() and the second sortedIndex()
 * read through them. Methods that fill this array from a source take care of the case that the
 * source is this array.
 */
#include "ebs_IntArr.h"

#include "ebs_ByteArr.h"
#include "ebs_ComplexArr.h"
#include "ebs_DoubleArr.h"
#include "ebs_Elements.h"
#include "ebs_FloatArr.h"
#include "ebs_Int64Arr.h"
#include "ebs_Number.h"
#include "ebs_Sort.h"

#include <numeric>

bool ebs_IntArr::operator==( const ebs_Object& objectA ) const
{
    const auto* other = ebs_as<ebs_IntArr>( &objectA );
    return other && isEqual( *other );
}

void ebs_IntArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this, true );
}

void ebs_IntArr::import( const ebs_Int64Arr& arrA )
{
    convertEach( arrA, []( int64 valueA ) { return int32( valueA ); } );
}
void ebs_IntArr::import( const ebs_FloatArr& arrA )
{
    convertEach( arrA, ebs_toInt32 );
}
void ebs_IntArr::import( const ebs_DoubleArr& arrA )
{
    convertEach( arrA, ebs_toInt32 );
}
void ebs_IntArr::import( const ebs_ByteArr& arrA )
{
    convertEach( arrA, []( uint8 valueA ) { return valueA; } );
}
void ebs_IntArr::import( const ebs_ComplexArr& arrA )
{
    convertEach( arrA, []( const ebs_Complex& valueA ) { return ebs_toInt32( valueA.abs() ); } );
}
void ebs_IntArr::import( const ebs_AbsPhaseArr& arrA )
{
    convertEach( arrA, []( const ebs_AbsPhase& valueA ) { return ebs_toInt32( valueA.magnitude ); } );
}

bool ebs_IntArr::convert( const ebs_Object& objectA )
{
    return ebs_import<ebs_Int64Arr, ebs_FloatArr, ebs_ByteArr, ebs_DoubleArr, ebs_ComplexArr, ebs_AbsPhaseArr>(
        *this, objectA );
}

int32 ebs_IntArr::sum() const
{
    return std::accumulate( begin(), end(), 0 );
}

// Fills the size that the array already has: with 3 elements, descending gives 2, 1, 0.
void ebs_IntArr::fillIndex( int32 orderA )
{
    std::iota( begin(), end(), 0 );
    if( orderA == ebs_DESCENDING )
        std::reverse( begin(), end() );
}

void ebs_IntArr::range( int32 firstA, int32 lastA )
{
    // Both ends count: from 3 to 0 there are 4 numbers, filled in as 0 to 3 and then reversed.
    size( std::abs( lastA - firstA ) + 1 );
    std::iota( begin(), end(), std::min( firstA, lastA ) );
    if( lastA < firstA )
        std::reverse( begin(), end() );
}

template<class Condition>
static ebs_IntArr positions( const ebs_IntArr& arrA, const Condition& conditionA )
{
    ebs_IntArr result;
    for( int32 i = 0; i < arrA.size(); ++i )
        if( conditionA( arrA[i] ) )
            result.append( i );
    return result;
}
ebs_IntArr ebs_IntArr::indexGreater( int32 valueA ) const
{
    return positions( *this, [=]( int32 elementA ) { return elementA > valueA; } );
}
ebs_IntArr ebs_IntArr::indexLess( int32 valueA ) const
{
    return positions( *this, [=]( int32 elementA ) { return elementA < valueA; } );
}
ebs_IntArr ebs_IntArr::indexGreaterEqual( int32 valueA ) const
{
    return positions( *this, [=]( int32 elementA ) { return elementA >= valueA; } );
}

void ebs_IntArr::select( const ebs_IntArr& srcA, const ebs_IntArr& indexArrA )
{
    // Writing in place would overwrite elements that later indexes still read, so a copy serves as
    // source. The index array may be this one, as each index is read before its place is written.
    if( &srcA == this )
    {
        select( ebs_IntArr( srcA ), indexArrA );
        return;
    }
    size( indexArrA.size() );
    for( int32 i = 0; i < size(); ++i )
        ( *this )[i] = srcA[indexArrA[i]];
}

void ebs_IntArr::subArr( const ebs_IntArr& srcA, int32 startA, int32 sizeA )
{
    // A start behind the end is moved to the end: with 4 elements, start 5 becomes 4 and the count
    // 0. The start must not be negative.
    const int32 start = std::min( startA, srcA.size() );
    const int32 count = std::min( srcA.size() - start, sizeA );
    // When the array is its own source, it may shrink only after its elements have moved to the
    // front.
    if( &srcA != this )
        size( count );
    std::copy_n( srcA.begin() + start, count, begin() );
    size( count, true );
}

ebs_IntArr ebs_IntArr::intersection( const ebs_IntArr& otherA ) const
{
    // Only the other array is sorted, for the binary search. The result keeps the order and
    // repeats of this one: 5, 1, 5, 2 with 2, 5 gives 5, 5, 2.
    ebs_IntArr sorted;
    sorted.sort( otherA, ebs_ASCENDING );
    ebs_IntArr common;
    for( const int32 element : *this )
        if( std::binary_search( sorted.begin(), sorted.end(), element ) )
            common.append( element );
    return common;
}

void ebs_IntArr::sort( const ebs_IntArr& srcA, int32 orderA )
{
    *this = srcA;
    ebs_sort( ebs_Keys<int32>{ data() }, size(), orderA );
}

ebs_IntArr ebs_IntArr::sortIndex( const ebs_IntArr& srcA, int32 orderA )
{
    *this = srcA;
    return ebs_sortIndex( *this, orderA );
}

// Binary search for either direction, with elementA giving the element at a position. In 1, 3, 3,
// 7 the value 3 moves first to 3, so the result is 2, the last 3; the value 4 also ends at 3, but
// the element before differs, so 3 is where it belongs.
template<class Element>
static int32 sortedPosition( int32 valueA, int32 sizeA, const Element& elementA )
{
    // The ends are read next, which an empty array does not have.
    if( sizeA == 0 )
        return 0;
    // The end elements tell the direction; if they are equal, the array counts as ascending.
    const bool ascends = elementA( sizeA - 1 ) >= elementA( 0 );
    int32 first = 0, last = sizeA; // the elements before first are not behind the value, those from last on are
    while( first < last )
    {
        const int32 middle = first + ( last - first ) / 2;
        if( ascends ? elementA( middle ) <= valueA : elementA( middle ) >= valueA )
            first = middle + 1;
        else
            last = middle;
    }
    const bool isFound = first > 0 && elementA( first - 1 ) == valueA;
    return isFound ? first - 1 : first;
}

int32 ebs_IntArr::sortedIndex( int32 valueA ) const
{
    return sortedPosition( valueA, size(), [this]( int32 indexA ) { return ( *this )[indexA]; } );
}
int32 ebs_IntArr::sortedIndex( int32 valueA, const ebs_IntArr& indexArrA ) const
{
    return sortedPosition( valueA, indexArrA.size(), [&]( int32 indexA ) { return ( *this )[indexArrA[indexA]]; } );
}
