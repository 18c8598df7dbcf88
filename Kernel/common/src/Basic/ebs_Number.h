#pragma once

#include "ebs_String.h"

#include <algorithm>
#include <cmath>
#include <limits>

// Floats become integers only here: x86 and ARM disagree on the plain cast. The nearest value of the type stands for
// what does not fit, and 0 for what is no number.
template<class Int>
Int ebs_saturate( double valueA )
{
    if( valueA >= double( std::numeric_limits<Int>::max() ) )
        return std::numeric_limits<Int>::max();
    if( valueA <= double( std::numeric_limits<Int>::min() ) )
        return std::numeric_limits<Int>::min();
    return valueA == valueA ? Int( valueA ) : 0;
}
inline int32 ebs_toInt32( double valueA ) // toward zero
{
    return ebs_saturate<int32>( valueA );
}
inline uint32 ebs_toUInt32( double valueA )
{
    return ebs_saturate<uint32>( valueA );
}
inline int32 ebs_round( double valueA ) // to the nearest, ties to even
{
    const bool fits = valueA > std::numeric_limits<int32>::min() && valueA < std::numeric_limits<int32>::max();
    return fits ? int32( std::lrint( valueA ) ) : ebs_toInt32( valueA );
}

// Whether two numbers differ by no more than a ten-thousandth of the larger one.
bool ebs_floatEqual( float value1A, float value2A );
bool ebs_doubleEqual( double value1A, double value2A );

// Numbers as text, whatever locale the host has set: as printf's "%g", and as its "%*.*f", with a '+' if wanted.
ebs_String ebs_general( double valueA );
ebs_String ebs_fixed( double valueA, int32 widthA, int32 digitsA, bool plusA = false );

// The number that a text begins with, behind white space; 0 when there is none. The locale plays no part here either.
double ebs_parseDouble( const char* textA );
int64 ebs_parseInt64( const char* textA );

inline int32 ebs_bitLength( int32 valueA ) // of a number above 0; all others have none
{
    return valueA > 0 ? 32 - __builtin_clz( uint32( valueA ) ) : 0;
}

inline double ebs_arcCosine( double cosineA ) // which rounding may have left a little beyond 1
{
    return std::acos( std::clamp( cosineA, -1.0, 1.0 ) );
}
float ebs_wrapAngle( float degreesA ); // into -180 to 180
double ebs_tanhHalf( double valueA );  // tanh( x / 2 )
float fastFermi( float valueA );       // 1 / ( 1 + e^-x ) in straight pieces, 0.00001 to 0.99999
