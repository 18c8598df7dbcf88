/*
 * Checks that times survive the way to text and back, in UTC and in zones with and without
 * daylight saving, and that malformed texts are refused. Each test begins in UTC; useZone()
 * changes the zone of the whole process.
 */
#include "ebs_Time.h"

#include "ebs_testing.h"

#include <cmath>
#include <cstdlib>
#include <ctime>

using namespace ebs_testing;

class ebs_TimeTest : public Library<ebs_initLibrary>
{
protected:
    static void useZone( const char* zoneA )
    {
        setenv( "TZ", zoneA, 1 );
        // Makes the C library take in the changed TZ.
        tzset();
    }
    void SetUp() override { useZone( "UTC" ); }
};

TEST_F( ebs_TimeTest, KeepsMillisecondsAsText )
{
    const double wednesday = 741476948; // 30 June 1993
    EXPECT_STREQ( ebs_Time( wednesday + 0.123 ).text().text(), "Wed Jun 30 21:49:08.123 +0h 1993\n" );
    // Must not round up to the next second.
    EXPECT_STREQ( ebs_Time( 0.9999999 ).text().text(), "Thu Jan  1 00:00:00.999 +0h 1970\n" );
    for( int32 i = 0; i < 1000; ++i )
    {
        ebs_Time time;
        time.time( ebs_Time( wednesday + i * 0.001 ).text().text() );
        // Each of the 1000 milliseconds must come back. Many have no exact double, so cutting the
        // fraction without rounding could lose one.
        ASSERT_NEAR( time.seconds(), wednesday + i * 0.001, 1e-6 );
    }
}

TEST_F( ebs_TimeTest, KnowsLocalTimeInAnyYear )
{
    // One hour ahead of UTC, two from the last Sunday in March to the last in October. The rule is
    // spelled out, so no zone files are needed.
    useZone( "CET-1CEST,M3.5.0,M10.5.0/3" );
    // The cases cover a local year that begins while UTC is still in the old one (2038, 1900), a
    // century year without a leap day (2100), summer time far ahead and seconds below zero.
    const std::pair<double, const char*> times[] = { { 741476948, "Wed Jun 30 23:49:08.000 +1h 1993\n" },
                                                     { 2145913200, "Fri Jan  1 00:00:00.000 +0h 2038\n" },
                                                     { 4107542399, "Mon Mar  1 00:59:59.000 +0h 2100\n" },
                                                     { 32519577600, "Fri Jul  4 02:00:00.000 +1h 3000\n" },
                                                     { -2208988801, "Mon Jan  1 00:59:59.000 +0h 1900\n" } };
    for( const auto& [seconds, text] : times )
    {
        EXPECT_STREQ( ebs_Time( seconds ).text().text(), text );
        ebs_Time time;
        time.time( text );
        EXPECT_EQ( time.seconds(), seconds );
    }

    useZone( "Europe/Moscow" ); // no daylight saving since 2011; without zone files it is UTC, which has none either
    EXPECT_NE( std::string( ebs_Time( 2161500000 ).text().text() ).find( "+0h 2038" ), std::string::npos );
}

TEST_F( ebs_TimeTest, RefusesWhatIsNoTime )
{
    // The first three are too short; the last has the full length but no known month.
    for( const char* text : { "", "Wed", "Wed Jun 30", "Wed Jux 30 21:49:08.123 +0h 1993" } )
        EXPECT_NE( raised( [=] { ebs_Time().time( text ); } ).find( "could not parse month" ), std::string::npos );
    EXPECT_NE( raised( [] { ebs_Time().time( "Wed Jun 30 21:49:08.123 +2h 1993" ); } ).find( "daylight savings" ),
               std::string::npos );
    // The message holds the seconds as an int32, so 1e18 shows as the greatest one.
    EXPECT_STREQ( ebs_Time( 1e18 ).text().text(),
                  "time expression '2147483647 seconds' cannot be converted to a date" );
    // NaN is taken as 0 seconds.
    EXPECT_STREQ( ebs_Time( NAN ).text().text(), "Thu Jan  1 00:00:00.000 +0h 1970\n" );
    EXPECT_NEAR( ebs_Time().seconds(), double( std::time( nullptr ) ), 2 );
}
