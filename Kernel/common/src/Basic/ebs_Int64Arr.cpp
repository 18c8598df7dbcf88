/*
 * Compares, streams and converts arrays of 64-bit integers; convert() accepts ebs_IntArr as its
 * source class.
 */
#include "ebs_Int64Arr.h"

#include "ebs_Elements.h"
#include "ebs_IntArr.h"

bool ebs_Int64Arr::operator==( const ebs_Object& objectA ) const
{
    const auto* other = ebs_as<ebs_Int64Arr>( &objectA );
    // An object of another class is unequal, whatever its elements.
    return other && isEqual( *other );
}

void ebs_Int64Arr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
}

void ebs_Int64Arr::import( const ebs_IntArr& arrA )
{
    convertEach( arrA, []( int32 valueA ) { return valueA; } );
}

bool ebs_Int64Arr::convert( const ebs_Object& objectA )
{
    return ebs_import<ebs_IntArr>( *this, objectA );
}
