/*
 * Converts, compares, sums and sorts arrays of single precision numbers. The imports turn each
 * element of another array into a float, and quantile() works on a sorted copy, so the array
 * itself keeps its order.
 */
#include "ebs_FloatArr.h"

#include "ebs_ComplexArr.h"
#include "ebs_DoubleArr.h"
#include "ebs_Elements.h"
#include "ebs_Number.h"
#include "ebs_Sort.h"

#include <numeric>

void ebs_FloatArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this, true );
}

void ebs_FloatArr::import( const ebs_DoubleArr& arrA )
{
    convertEach( arrA, []( double valueA ) { return float( valueA ); } );
}
void ebs_FloatArr::import( const ebs_ComplexArr& arrA )
{
    convertEach( arrA, []( const ebs_Complex& valueA ) { return valueA.abs(); } );
}
void ebs_FloatArr::import( const ebs_AbsPhaseArr& arrA )
{
    convertEach( arrA, []( const ebs_AbsPhase& valueA ) { return valueA.magnitude; } );
}

void ebs_FloatArr::append( const ebs_FloatArr& arrA )
{
    const int32 count = arrA.size(); // first: the other may be this array
    for( int32 i = 0; i < count; ++i )
        append( arrA[i] );
}

bool ebs_FloatArr::nearlyEqual( const ebs_FloatArr& otherA ) const
{
    // With both ends given, arrays of different lengths are unequal.
    return std::equal( begin(), end(), otherA.begin(), otherA.end(), ebs_floatEqual );
}

float ebs_FloatArr::sum() const
{
    // The start value 0.0 makes the running sum a double; only the result is rounded to float.
    return float( std::accumulate( begin(), end(), 0.0 ) );
}

float ebs_FloatArr::quantile( float qA ) const
{
    ebs_FloatArr sorted;
    sorted.sort( *this, ebs_ASCENDING );
    // Rounds the position up: for 4 elements and 0.5, 3 * 0.5 = 1.5 becomes 2, the third smallest.
    // The array must not be empty.
    return sorted[ebs_toInt32( std::ceil( float( size() - 1 ) * qA ) )];
}

void ebs_FloatArr::sort( const ebs_FloatArr& srcA, int32 orderA )
{
    *this = srcA;
    ebs_sort( ebs_Keys<float>{ data() }, size(), orderA );
}

ebs_IntArr ebs_FloatArr::sortIndex( const ebs_FloatArr& srcA, int32 orderA )
{
    *this = srcA;
    return ebs_sortIndex( *this, orderA );
}
