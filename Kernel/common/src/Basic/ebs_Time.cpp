/*
 * Turns a point in time into a line of local time and back. Both ways go through the system's
 * calendar, so text() and time() move a year outside its range to a similar one and undo the move
 * afterwards. Streams carry that line as text, or the bare seconds as binary data.
 */
#include "ebs_Time.h"

#include "ebs_Number.h"
#include "esm_InStream.h"
#include "esm_OutStream.h"

#include <cstdlib>
#include <ctime>
#include <sys/time.h>

int32 ert_time( int64* secondsA, int32* microsecondsA )
{
    // Zeroed, so that a failing call leaves zeros in the results.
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

// Days from the beginning of 1970 to that of a year after Christ.
static int64 daysBefore( int64 yearA )
{
    // Counts 365 days for each past year and a leap day for every 4th, except every 100th that is
    // not a 400th. For 1970 this is 718685 + 492 - 19 + 4 - 719162 = 0.
    const int64 past = yearA - 1;
    return past * 365 + past / 4 - past / 100 + past / 400 - 719162;
}

// The system's calendar may end in January 2038 and begin in 1901. Beyond, a year with the same days stands in: the
// latest one, so that daylight saving goes on as it is.
static int64 similarYear( int64 yearA )
{
    const auto length = []( int64 year ) { return daysBefore( year + 1 ) - daysBefore( year ); };
    // A similar year has the same length and begins on the same weekday. 2038 begins on a Friday
    // with 365 days, and the search back from 2037 stops at 2027. It ends by 2010 at the latest,
    // as 28 such years in a row hold all 14 kinds of year.
    int64 similar = yearA;
    if( yearA < 1902 || yearA > 2037 )
        for( similar = 2037;
             length( similar ) != length( yearA ) || ( daysBefore( similar ) - daysBefore( yearA ) ) % 7 != 0; )
            --similar;
    return similar;
}

static const char* const months[] = { "Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                      "Jul", "Aug", "Sep", "Oct", "Nov", "Dec" };
static constexpr int64 daySeconds = 24 * 60 * 60;

ebs_String ebs_Time::text() const
{
    static const char* const weekdays[] = { "Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat" };
    // Rounds down below zero too, so the fraction is never negative: -0.25 gives -1 and 0.75.
    const double wholeSeconds = std::floor( secondsE );
    // A double holds 0.123 s as a little less; microseconds tell what was meant.
    const int32 microseconds = ebs_round( ( secondsE - wholeSeconds ) * 1e6 );
    // 0.9999999 s rounds to 1000000 microseconds; the limit keeps 999 instead of a four-digit
    // 1000.
    const int32 milliseconds = std::min( microseconds / 1000, 999 );

    const int64 seconds = ebs_saturate<int64>( wholeSeconds );
    const int64 firstDay = daysBefore( 1 ) + 1, endDay = daysBefore( 10000 ) - 1; // years of four digits in every zone
    if( seconds < firstDay * daySeconds || seconds >= endDay * daySeconds )
        return ebs_String( "time expression '%i seconds' cannot be converted to a date", ebs_toInt32( wholeSeconds ) );
    // The mean length of a year gives an estimate that the next two lines correct by one.
    // 31536000, the start of 1971, is estimated as 1970 and then moved up.
    int64 year = 1970 + int64( std::floor( double( seconds ) / ( 365.2425 * daySeconds ) ) );
    year += seconds >= daysBefore( year + 1 ) * daySeconds;
    year -= seconds < daysBefore( year ) * daySeconds;

    const int64 similar = similarYear( year );
    // A move by whole days between similar years keeps month, day, weekday and time of day.
    const time_t similarSeconds = time_t( seconds + ( daysBefore( similar ) - daysBefore( year ) ) * daySeconds );
    tm local;
    localtime_r( &similarSeconds, &local );
    // The year comes from the local date, which may lie in the year next to the UTC one; the
    // distance of the move is added back.
    return ebs_String( "%s %s %2i %02i:%02i:%02i.%03i +%ih %i\n", weekdays[local.tm_wday], months[local.tm_mon],
                       local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec, milliseconds,
                       int32( local.tm_isdst > 0 ), int32( local.tm_year + 1900 + year - similar ) );
}

// atoi skips the blank that pads a day such as " 1", and gives 0 where no digits stand.
static int32 numberAt( const ebs_String& textA, int32 startA, int32 lengthA )
{
    return std::atoi( textA.substring( startA, lengthA ).text() );
}

// Takes each part from its fixed column in the line that text() writes; the weekday is not looked
// at.
void ebs_Time::time( const char* timeA )
{
    const ebs_String text = timeA;
    const ebs_String monthName = text.substring( 4, 3 );
    const auto month = std::find_if( std::begin( months ), std::end( months ),
                                     [&]( const char* nameA ) { return monthName == nameA; } );
    // 32 is the length without the line end. A shorter text fails with the same message as an
    // unknown month.
    if( text.length() < 32 || month == std::end( months ) )
        ert_raiseError( "ebs_Time& ebs_Time::time( const char* timeA ): could not parse month of '%s'", timeA );
    const ebs_String daylightSaving = text.substring( 24, 3 );
    if( daylightSaving != "+0h" && daylightSaving != "+1h" )
        ert_raiseError( "ebs_Time& ebs_Time::time( const char* timeA ): could not parse daylight savings time "
                        "indicator of '%s'",
                        timeA );

    // daysBefore() counts from year 1, so nothing lower is let through.
    const int64 year = std::max( numberAt( text, 28, 4 ), 1 );
    const int64 similar = similarYear( year );
    tm local{};
    local.tm_year = int( similar - 1900 );
    local.tm_mon = int( month - months );
    local.tm_mday = numberAt( text, 8, 2 );
    local.tm_hour = numberAt( text, 11, 2 );
    local.tm_min = numberAt( text, 14, 2 );
    local.tm_sec = numberAt( text, 17, 2 );
    // Tells apart the two passes through the hour that is repeated when the clocks go back.
    local.tm_isdst = daylightSaving == "+1h";
    // The move of text() in the opposite direction.
    const int64 seconds = mktime( &local ) + ( daysBefore( year ) - daysBefore( similar ) ) * daySeconds;
    secondsE = double( seconds ) + numberAt( text, 20, 3 ) * 0.001;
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
    // Takes the line end that text() adds.
    line.readLine( inA );
    time( line.text() );
    return inA;
}
