/*
 * Fills an array of doubles from other typed arrays, and stores, adds up and compares its
 * elements. convert() names the source types to ebs_import(); each has an import() here that hands
 * convertEach() the rule for one element.
 */
#include "ebs_DoubleArr.h"

#include "ebs_ByteArr.h"
#include "ebs_ComplexArr.h"
#include "ebs_Elements.h"
#include "ebs_FloatArr.h"
#include "ebs_IntArr.h"
#include "ebs_Number.h"

#include <numeric>

void ebs_DoubleArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
}

// The parameter does the conversion, so one function serves three kinds of arrays.
static double widen( double valueA )
{
    return valueA;
}

void ebs_DoubleArr::import( const ebs_IntArr& arrA )
{
    convertEach( arrA, widen );
}
void ebs_DoubleArr::import( const ebs_ByteArr& arrA )
{
    convertEach( arrA, widen );
}
void ebs_DoubleArr::import( const ebs_FloatArr& arrA )
{
    convertEach( arrA, widen );
}
void ebs_DoubleArr::import( const ebs_ComplexArr& arrA )
{
    convertEach( arrA, []( const ebs_Complex& valueA ) { return valueA.abs(); } );
}
void ebs_DoubleArr::import( const ebs_AbsPhaseArr& arrA )
{
    convertEach( arrA, []( const ebs_AbsPhase& valueA ) { return valueA.magnitude; } );
}

bool ebs_DoubleArr::convert( const ebs_Object& objectA )
{
    return ebs_import<ebs_FloatArr, ebs_ByteArr, ebs_IntArr, ebs_ComplexArr, ebs_AbsPhaseArr>( *this, objectA );
}

double ebs_DoubleArr::sum() const
{
    // The 0.0 makes the running sum a double; an int 0 would cut off the fraction at each step.
    return std::accumulate( begin(), end(), 0.0 );
}

bool ebs_DoubleArr::nearlyEqual( const ebs_DoubleArr& otherA ) const
{
    // Arrays of different lengths are unequal, two empty ones equal.
    return std::equal( begin(), end(), otherA.begin(), otherA.end(), ebs_doubleEqual );
}
