#include "ebs_Number.h"

#include "ebs_Decimal.h"

#include <charconv>
#include <cstring>

bool ebs_floatEqual( float value1A, float value2A )
{
    const float difference = std::fabs( value1A - value2A );
    const double larger = std::max( std::fabs( value1A ), std::fabs( value2A ) );
    return difference <= larger * 1e-4f;
}

bool ebs_doubleEqual( double value1A, double value2A )
{
    return std::fabs( value1A - value2A ) <= std::max( std::fabs( value1A ), std::fabs( value2A ) ) * 1e-4;
}

ebs_String ebs_general( double valueA )
{
    char text[32];
    *std::to_chars( text, text + sizeof text - 1, valueA, std::chars_format::general, 6 ).ptr = 0;
    return text;
}

ebs_String ebs_fixed( double valueA, int32 widthA, int32 digitsA, bool plusA )
{
    char text[400]; // the largest double has 309 digits
    *std::to_chars( text, text + sizeof text - 1, valueA, std::chars_format::fixed, digitsA ).ptr = 0;
    return ebs_String( "%*s", widthA, ( ebs_String( plusA && !std::signbit( valueA ) ? "+" : "" ) + text ).text() );
}

static const char* firstOfNumber( const char* textA )
{
    const char* const first = textA + std::strspn( textA, " \t\n\r" );
    return first + ( *first == '+' );
}

int64 ebs_parseInt64( const char* textA )
{
    const char* const first = firstOfNumber( textA );
    int64 number = 0;
    std::from_chars( first, first + std::strlen( first ), number );
    return number;
}

double ebs_parseDouble( const char* textA )
{
    const char* const first = firstOfNumber( textA );
    const bool isNegative = *first == '-';
    const double number = ebs_parseMagnitude( first + isNegative );
    return isNegative ? -number : number;
}

float ebs_wrapAngle( float degreesA )
{
    float degrees = std::fabs( degreesA ) < 36000 ? degreesA : std::remainder( degreesA, 360.0f );
    while( degrees > 180 )
        degrees -= 360;
    while( degrees < -180 )
        degrees += 360;
    return degrees;
}

double ebs_tanhHalf( double valueA )
{
    const double decay = std::exp( -std::fabs( valueA ) );
    return std::copysign( ( 1 - decay ) / ( 1 + decay ), valueA );
}

// 1 / ( 1 + e^-x ) at -10, -9.5 and so on up to 10.
static const struct FermiKnots
{
    float value[41];
    FermiKnots()
    {
        for( int32 i = 0; i <= 40; ++i )
            value[i] = float( 1 / ( 1 + std::exp( 10 - 0.5 * i ) ) );
    }
} fermiKnots;

float fastFermi( float valueA )
{
    const float place = 2 * valueA - 0.49999f;
    if( !( place >= -20.5f && place < 19.5f ) )
        return valueA > 0 ? 0.99999f : 0.00001f;
    const int32 index = int32( std::lrint( place ) ) + 20;
    const float* const knot = fermiKnots.value + index;
    return knot[0] + ( valueA - ( 0.5f * index - 10 ) ) * ( 2 * ( knot[1] - knot[0] ) );
}
