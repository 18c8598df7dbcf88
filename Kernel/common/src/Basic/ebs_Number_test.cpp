/*
 * Checks the number helpers against fixed values and against the C library. Where snprintf and
 * strtod do the same job, they supply the expected results; they follow the locale and the helpers
 * do not, so the comparison counts on the "C" locale that a program starts with. The tests share
 * no state and can run in any order.
 */
#include "ebs_Number.h"

#include <cmath>
#include <cstdlib>
#include <gtest/gtest.h>
#include <vector>

TEST( ebs_Number, RoundsAndSaturates )
{
    const double nan = std::nan( "" ), infinity = std::numeric_limits<double>::infinity();
    const int32 least = std::numeric_limits<int32>::min(), most = std::numeric_limits<int32>::max();
    EXPECT_EQ( ebs_toInt32( -1.9 ), -1 );
    EXPECT_EQ( ebs_toInt32( 1e30 ), most );
    EXPECT_EQ( ebs_toInt32( -infinity ), least );
    EXPECT_EQ( ebs_toInt32( nan ), 0 );
    EXPECT_EQ( ebs_toUInt32( -1 ), 0u );
    EXPECT_EQ( ebs_toUInt32( 4294967295.0 ), 4294967295u );
    EXPECT_EQ( ebs_round( 2.5 ), 2 );
    EXPECT_EQ( ebs_round( -3.5 ), -4 );
    // This is still below 2147483647 and so passes the range check; rounding up then lands exactly
    // on the largest value.
    EXPECT_EQ( ebs_round( 2147483646.6 ), most );
    EXPECT_EQ( ebs_round( -infinity ), least );
    // Both range comparisons are false for NaN, so ebs_round() falls back to ebs_toInt32(), which
    // gives 0.
    EXPECT_EQ( ebs_round( nan ), 0 );
}

TEST( ebs_Number, PrintsAsPrintfDoes )
{
    for( const double value : { 0.0, -0.0, 1.0, -2.345, 999999.5, 1e-5, 6.02e23, 1e300 } )
    {
        // The longest text is 1e300 with sign and two decimals: 1 + 301 + 1 + 2 = 305 characters
        // and the terminating zero.
        char text[400];
        snprintf( text, sizeof text, "%g", value );
        EXPECT_STREQ( ebs_general( value ).text(), text );
        snprintf( text, sizeof text, "%+6.2f", value );
        EXPECT_STREQ( ebs_fixed( value, 6, 2, true ).text(), text );
        snprintf( text, sizeof text, "%8.3f", value );
        EXPECT_STREQ( ebs_fixed( value, 8, 3 ).text(), text );
    }
}

TEST( ebs_Number, ReadsTheNearestDouble )
{
    // Malformed beginnings, then values at the edges of rounding. 9007199254740993 is 2^53 + 1,
    // halfway between two doubles, and goes to the even one, ...992; a 1 after 900 zeros lifts it
    // above the tie, to ...994, so no digit may be dropped unseen.
    std::vector<std::string> texts = { "0",
                                       "",
                                       "-",
                                       ".",
                                       "e5",
                                       "-0",
                                       " \t+12.5 mm",
                                       "1e",
                                       "1.e+",
                                       ".5e1",
                                       "1.2.3",
                                       "00.0001",
                                       "1e400",
                                       "-1e400",
                                       "1e-400",
                                       "0e99999999999",
                                       "1e99999999999",
                                       "inf",
                                       "9007199254740993",
                                       "9007199254740992.99999999999999999999",
                                       "1.7976931348623158e308",
                                       "1.7976931348623159e308",
                                       "2.2250738585072011e-308",
                                       "2.4703282292062327e-324",
                                       "2.4703282292062328e-324",
                                       "9007199254740993." + std::string( 900, '0' ) + "1" };
    uint32 random = 1;
    // Takes the upper 16 bits of a 32-bit state that wraps around, as the low bits repeat quickly.
    // From state 1 the next one is 1015568748, which gives 15496 before the remainder.
    const auto next = [&random]( uint32 endA ) { return ( random = random * 1664525 + 1013904223 ) / 65536 % endA; };
    // Exponents run from -340 to 319, past both ends of the range of double, so zeros, denormals
    // and infinities can occur.
    for( int32 i = 0; i < 3000; ++i )
        texts.push_back( std::to_string( next( 65536 ) ) + "." + std::to_string( next( 65536 ) ) +
                         std::to_string( next( 65536 ) ) + std::to_string( next( 65536 ) ) + "e" +
                         std::to_string( int32( next( 660 ) ) - 340 ) );
    for( const std::string& text : texts )
        EXPECT_EQ( ebs_parseDouble( text.c_str() ), std::strtod( text.c_str(), nullptr ) ) << text;
    // EXPECT_EQ takes -0 and 0 for equal and NaN for unequal to itself, so these two need checks
    // of their own.
    EXPECT_TRUE( std::signbit( ebs_parseDouble( "-0" ) ) );
    EXPECT_TRUE( std::isnan( ebs_parseDouble( "nan" ) ) );
}

TEST( ebs_Number, HasTheFunctionsOfTheDetectors )
{
    EXPECT_EQ( ebs_wrapAngle( 190 ), -170 );
    EXPECT_EQ( ebs_wrapAngle( -540 ), -180 );
    EXPECT_LE( std::fabs( ebs_wrapAngle( 1e30f ) ), 180 );
    // e^800 and e^900 are beyond the largest double, so the outer values show that the result
    // stays finite where an exponential would overflow.
    for( const double value : { -800.0, -1.0, 0.0, 0.3, 900.0 } )
        EXPECT_NEAR( ebs_tanhHalf( value ), std::tanh( value / 2 ), 1e-15 );

    EXPECT_EQ( fastFermi( 0 ), 0.5f );
    EXPECT_EQ( fastFermi( -10.5f ), 0.00001f );
    EXPECT_EQ( fastFermi( 1e9f ), 0.99999f );
    EXPECT_EQ( fastFermi( NAN ), 0.00001f );
    // The straight piece gives 0.9999486 here and the true curve 0.9999498; the tolerance is tight
    // enough to tell them apart.
    EXPECT_NEAR( fastFermi( 9.9f ), 0.999925 + 0.4 * 5.88894e-05, 1e-6 );
    for( float x = -9.9f; x < 10; x += 0.37f )
        EXPECT_NEAR( fastFermi( x ), 1 / ( 1 + std::exp( -x ) ), 0.003 ) << x;
}
