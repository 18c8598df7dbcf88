/*
 * Turns a failure into either an exception or the end of the process. Each raise function creates
 * an error of its class and formats the text. It throws if an ert_ErrorScope is open on this
 * thread; otherwise it stores the text as the termination message and aborts. Warnings take a
 * separate way and return to the caller.
 */
#include "ert_Error.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>

ert_TextFPtr ert_terminationFunction = nullptr;
ert_TextFPtr ert_messageFunction = nullptr;
// Counted per thread, so a scope on one thread does not make another one throw. Scopes may nest.
thread_local int32 ert_ErrorScope::openE = 0;

static thread_local char terminationText[1024];
static bool runtimeStarted = false;

void ert_initRuntime()
{
    runtimeStarted = true;
}

void ert_setTerminationMessage( const char* textA )
{
    // The last byte is never written and stays 0 from the start, so even a longer text ends
    // properly after 1023 characters.
    std::strncpy( terminationText, textA, sizeof terminationText - 1 );
}

const char* ert_terminationMessage()
{
    return terminationText;
}

void ert_terminate()
{
    if( ert_terminationFunction )
        ert_terminationFunction( terminationText );
    else if( *terminationText )
        std::fprintf( stderr, "TERMINATION\n%s\n", terminationText );
    // Reached even when the termination function returns.
    std::abort();
}

void ert_Error::format( const char* formatA, va_list argumentsA )
{
    char text[1023];
    const int start = std::snprintf( text, sizeof text, "%s ", className() );
    // The text gets what the class name leaves: "esm_BoundsError " takes 16 of the 1023 bytes, and
    // a longer text is cut. If formatting fails, the name alone remains.
    if( std::vsnprintf( text + start, sizeof text - start, formatA, argumentsA ) < 0 )
        text[start] = 0;
    messageE = text;
}

void ert_Error::raise( const char* formatA, va_list argumentsA )
{
    format( formatA, argumentsA );
    // The static type here is ert_Error, so a plain ert_Error is thrown whatever the class was.
    // Its name survives at the head of the message.
    if( ert_ErrorScope::isOpen() )
        throw *this;
    ert_setTerminationMessage( message() );
    ert_terminate();
}

#define RAISE( function, Error )                                                                                       \
    void function( const char* formatA, ... )                                                                          \
    {                                                                                                                  \
        va_list arguments;                                                                                             \
        va_start( arguments, formatA );                                                                                \
        Error().raise( formatA, arguments );                                                                           \
    }

RAISE( ert_raiseError, ert_Error )
RAISE( ert_raiseRangeError, ert_RangeError )
RAISE( ert_raiseNotImplementedError, ert_NotImplementedError )
RAISE( esm_raiseError, esm_Error )
RAISE( esm_raiseAccessError, esm_AccessError )
RAISE( esm_raiseHandleError, esm_HandleError )
RAISE( esm_raiseNotFoundError, esm_NotFoundError )
RAISE( esm_raiseBoundsError, esm_BoundsError )

void ert_vprintMessage( const char* formatA, va_list argumentsA )
{
    char text[1023];
    // A text that cannot be formatted goes out as an empty one instead of leftover bytes.
    if( std::vsnprintf( text, sizeof text, formatA, argumentsA ) < 0 )
        *text = 0;
    if( ert_messageFunction )
        ert_messageFunction( text );
    else
        std::fprintf( stderr, "%s\n", text );
}

void ert_printMessage( const char* formatA, ... )
{
    va_list arguments;
    va_start( arguments, formatA );
    ert_vprintMessage( formatA, arguments );
    va_end( arguments );
}
