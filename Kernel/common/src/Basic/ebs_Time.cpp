#include "ebs_Time.h"

#include "ebs_Number.h"
#include "esm_InStream.h"
#include "esm_OutStream.h"

#include <cstdlib>
#include <ctime>
#include <sys/time.h>

int32 ert_time( int64* secondsA, int32* microsecondsA )
{
    timeval now{};
    const int32 result = gettimeofday( &now, nullptr );
    if( secondsA )
        *secondsA = now.tv_sec;
    if( microsecondsA )
        *microsecondsA = int32( now.tv_usec );
    return result;
}

ebs_Time::ebs_Time()
{
    int64 seconds;
    int32 microseconds;
    ert_time( &seconds, &microseconds );
    secondsE = double( seconds ) + microseconds * 1e-6;
}

const ebs_ClassId& ebs_Time::classId() const
{
    return ebs_classIdRecord( 15 );
}

ebs_String ebs_Time::text() const
{
    const double wholeSeconds = std::floor( secondsE );
    // A double holds 0.123 s as a little less; microseconds tell what was meant.
    const int32 microseconds = ebs_round( ( secondsE - wholeSeconds ) * 1e6 );
    const int32 milliseconds = std::min( microseconds / 1000, 999 );

    const time_t seconds = ebs_saturate<int64>( wholeSeconds );
    tm local;
    char date[26]; // "Wed Jun 30 21:49:08 1993\n"
    if( !localtime_r( &seconds, &local ) || !asctime_r( &local, date ) )
        return ebs_String( "time expression '%i seconds' cannot be converted to a date", ebs_toInt32( wholeSeconds ) );
    return ebs_String( "%.19s.%03i +%ih %s", date, milliseconds, int32( local.tm_isdst > 0 ), date + 20 );
}

static int32 numberAt( const ebs_String& textA, int32 startA, int32 lengthA )
{
    return std::atoi( textA.substring( startA, lengthA ).text() );
}

void ebs_Time::time( const char* timeA )
{
    static const char* const months[] = { "Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                          "Jul", "Aug", "Sep", "Oct", "Nov", "Dec" };
    const ebs_String text = timeA;
    const ebs_String monthName = text.substring( 4, 3 );
    const auto month = std::find_if( std::begin( months ), std::end( months ),
                                     [&]( const char* nameA ) { return monthName == nameA; } );
    if( text.length() < 32 || month == std::end( months ) )
        ert_raiseError( "ebs_Time& ebs_Time::time( const char* timeA ): could not parse month of '%s'", timeA );
    const ebs_String daylightSaving = text.substring( 24, 3 );
    if( daylightSaving != "+0h" && daylightSaving != "+1h" )
        ert_raiseError( "ebs_Time& ebs_Time::time( const char* timeA ): could not parse daylight savings time "
                        "indicator of '%s'",
                        timeA );

    tm local{};
    local.tm_year = numberAt( text, 28, 4 ) - 1900;
    local.tm_mon = int( month - months );
    local.tm_mday = numberAt( text, 8, 2 );
    local.tm_hour = numberAt( text, 11, 2 );
    local.tm_min = numberAt( text, 14, 2 );
    local.tm_sec = numberAt( text, 17, 2 );
    local.tm_isdst = daylightSaving == "+1h";
    secondsE = double( mktime( &local ) ) + numberAt( text, 20, 3 ) * 0.001;
}

esm_OutStream& ebs_Time::write( esm_OutStream& outA ) const
{
    if( outA.isText() )
        outA.write( text().text() );
    else
        outA.write( secondsE );
    return outA;
}

esm_InStream& ebs_Time::read( esm_InStream& inA )
{
    if( !inA.isText() )
    {
        inA.read( secondsE );
        return inA;
    }
    ebs_String line;
    inA.skipWhite();
    line.readLine( inA );
    time( line.text() );
    return inA;
}
