#pragma once

#include "ebs_String.h"

// A point in time, in seconds since the beginning of 1970 (UTC).
class ebs_Time
{
public:
    ebs_Time(); // now
    explicit ebs_Time( double secondsA ) : secondsE( secondsA ) {}
    virtual ~ebs_Time() = default;
    virtual const ebs_ClassId& classId() const;
    double seconds() const { return secondsE; }

    // Local time to the millisecond and a line end, as in "Wed Jun 30 21:49:08.123 +0h 1993\n". The hour tells whether
    // daylight saving was in force.
    ebs_String text() const;
    void time( const char* timeA ); // takes such a text

    esm_OutStream& write( esm_OutStream& outA ) const;
    esm_InStream& read( esm_InStream& inA );

private:
    double secondsE;
};

// The system's time of day. Either pointer may be null; the result is that of the system's call.
int32 ert_time( int64* secondsA, int32* microsecondsA );
