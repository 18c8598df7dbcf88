/*
 * Turns decimal text without a sign into the nearest double. readDecimal() gathers digits and a
 * power of ten, ebs_parseMagnitude() estimates the value in floating point, and isAbove() then
 * compares exactly, in whole numbers of any size, to move the estimate to the right neighbour. A
 * sign is left to the caller: text that begins with one gives 0.
 */
#include "ebs_Decimal.h"

#include "ert_Types.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>
#include <strings.h>
#include <vector>

namespace
{

struct Decimal // digits * 10^exponent
{
    std::string digits; // without zeros in front
    int32 exponent = 0;
};

// A natural number of any size, its lowest word first.
class Natural
{
public:
    explicit Natural( uint64 valueA ) : wordsE{ uint32( valueA ), uint32( valueA >> 32 ) } {}
    void multiplyAdd( uint32 factorA, uint32 summandA )
    {
        uint64 carry = summandA;
        for( uint32& word : wordsE )
        {
            // This can't overflow: the largest product plus a carry below 2^32 stays below 2^64.
            carry += uint64( word ) * factorA;
            word = uint32( carry );
            carry >>= 32;
        }
        if( carry )
            wordsE.push_back( uint32( carry ) );
    }
    // Does nothing for a negative exponent; isAbove() relies on that.
    void scale( uint32 baseA, int32 exponentA )
    {
        for( int32 i = 0; i < exponentA; ++i )
            multiplyAdd( baseA, 0 );
    }
    // Takes a copy because both are padded to the same length; the words are then compared from
    // the highest down.
    int32 compare( Natural otherA ) // below 0 when this one is smaller
    {
        const size_t size = std::max( wordsE.size(), otherA.wordsE.size() );
        wordsE.resize( size );
        otherA.wordsE.resize( size );
        if( wordsE == otherA.wordsE )
            return 0;
        const auto& other = otherA.wordsE;
        return std::lexicographical_compare( wordsE.rbegin(), wordsE.rend(), other.rbegin(), other.rend() ) ? -1 : 1;
    }

private:
    std::vector<uint32> wordsE;
};

} // namespace

static Decimal readDecimal( const char* textA )
{
    const size_t digitsThatCount = 800; // the middle between two doubles has up to 768
    Decimal decimal;
    bool isFraction = false;
    const char* place = textA;
    for( ; ( *place >= '0' && *place <= '9' ) || ( *place == '.' && !isFraction ); ++place )
    {
        if( *place == '.' )
        {
            isFraction = true;
            continue;
        }
        const bool isKept = decimal.digits.size() < digitsThatCount;
        if( isKept && ( *place != '0' || !decimal.digits.empty() ) )
            decimal.digits += *place;
        if( !isKept && *place != '0' )
            decimal.digits.back() = '1'; // the rest only tells that there is more
        // A digit behind the point lowers the power and a dropped one raises it, so a dropped
        // fraction digit changes nothing. 12.5 gives 125 and -1, 0.05 gives 5 and -2.
        decimal.exponent += int32( !isKept ) - int32( isFraction );
    }
    if( place == textA || ( *place != 'e' && *place != 'E' ) )
        return decimal;
    ++place;
    const bool isNegative = *place == '-';
    place += *place == '-' || *place == '+';
    int32 exponent = 0;
    // The cap keeps the next step, at most 1'000'000'009, within int32.
    for( ; *place >= '0' && *place <= '9'; ++place )
        exponent = std::min( exponent * 10 + ( *place - '0' ), 100'000'000 );
    decimal.exponent += isNegative ? -exponent : exponent;
    return decimal;
}

// A double as mantissa * 2^exponent.
static uint64 mantissaOf( double valueA, int& exponentA )
{
    // Values below the smallest normal double use its exponent, so their mantissa gets shorter,
    // down to 0 for zero. For 1 the result is 2^52 and -52.
    std::frexp( std::max( valueA, std::numeric_limits<double>::min() ), &exponentA );
    exponentA -= 53;
    return uint64( std::ldexp( valueA, -exponentA ) );
}

// Whether a number is nearer to the next larger double than to this one. Of two that are as near, the even one counts.
static bool isAbove( const Decimal& decimalA, double valueA )
{
    int exponent;
    const uint64 mantissa = mantissaOf( valueA, exponent );
    // The middle to the next double is (2 * mantissa + 1) * 2^(exponent - 1). To stay in whole
    // numbers, a negative power of 2 or 10 multiplies the other side instead, so each factor is
    // applied to one side only.
    Natural middle( 2 * mantissa + 1 );
    middle.scale( 2, exponent - 1 );
    middle.scale( 10, -decimalA.exponent );

    Natural decimal( 0 );
    for( const char digit : decimalA.digits )
        decimal.multiplyAdd( 10, uint32( digit - '0' ) );
    decimal.scale( 10, decimalA.exponent );
    decimal.scale( 2, 1 - exponent );
    // With an even mantissa the number must lie beyond the middle; with an odd one the middle
    // itself suffices.
    return decimal.compare( middle ) >= int32( mantissa % 2 == 0 );
}

double ebs_parseMagnitude( const char* textA )
{
    const double infinity = std::numeric_limits<double>::infinity();
    if( strncasecmp( textA, "inf", 3 ) == 0 )
        return infinity;
    if( strncasecmp( textA, "nan", 3 ) == 0 )
        return std::numeric_limits<double>::quiet_NaN();
    const Decimal decimal = readDecimal( textA );
    const int32 magnitude = int32( decimal.digits.size() ) + decimal.exponent; // of 0.digits
    // Zero is settled before the size is looked at, so 0e999 isn't taken for infinity. Below
    // 1e-400 even the smallest double is far too large.
    if( decimal.digits.empty() || magnitude < -400 )
        return 0;
    if( magnitude > 400 )
        return infinity;

    // 18 digits always fit into a long long.
    const std::string leading = decimal.digits.substr( 0, 18 );
    const int32 power = magnitude - int32( leading.size() );
    // The power is applied in halves, since 10^-338 alone would become 0 although 18 digits times
    // it can still be a double.
    double value = double( std::stoll( leading ) ) * std::pow( 10, power / 2 ) * std::pow( 10, power - power / 2 );
    // An infinite estimate has no mantissa to compare, so the search starts from the largest
    // double.
    value = std::min( value, std::numeric_limits<double>::max() );
    // Goes down while the lower neighbour is at least as good, then up while the number lies above
    // the middle. Past the largest double, the upward step ends at infinity.
    while( value > 0 && !isAbove( decimal, std::nextafter( value, 0 ) ) )
        value = std::nextafter( value, 0 );
    while( value < infinity && isAbove( decimal, value ) )
        value = std::nextafter( value, infinity );
    return value;
}
