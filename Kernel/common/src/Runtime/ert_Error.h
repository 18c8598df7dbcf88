#pragma once

#include "ert_Types.h"

#include <cstdarg>
#include <new>
#include <string>

// Failures of the vision library are fatal: a raise function formats its text, prints it behind "TERMINATION" and ends
// the process. Inside ert_attempt() the same call leaves the attempt instead, so that damaged data end in a message.
[[noreturn]] void ert_raiseError( const char* formatA, ... ) __attribute__( ( format( printf, 1, 2 ) ) );
[[noreturn]] void ert_raiseRangeError( const char* formatA, ... ) __attribute__( ( format( printf, 1, 2 ) ) );
[[noreturn]] void ert_raiseNotImplementedError( const char* formatA, ... ) __attribute__( ( format( printf, 1, 2 ) ) );
[[noreturn]] void esm_raiseError( const char* formatA, ... ) __attribute__( ( format( printf, 1, 2 ) ) );
[[noreturn]] void esm_raiseAccessError( const char* formatA, ... ) __attribute__( ( format( printf, 1, 2 ) ) );
[[noreturn]] void esm_raiseHandleError( const char* formatA, ... ) __attribute__( ( format( printf, 1, 2 ) ) );
[[noreturn]] void esm_raiseNotFoundError( const char* formatA, ... ) __attribute__( ( format( printf, 1, 2 ) ) );
[[noreturn]] void esm_raiseBoundsError( const char* formatA, ... ) __attribute__( ( format( printf, 1, 2 ) ) );

// Fails in the name of a function where something does not hold.
struct ert_Check
{
    void operator()( bool holdsA, const char* textA ) const
    {
        if( !holdsA )
            ert_raiseError( "%s:\n%s", function, textA );
    }

    const char* function;
};

// A warning: at most 1022 characters, handed to ert_messageFunction or written as a line to standard error.
void ert_printMessage( const char* formatA, ... ) __attribute__( ( format( printf, 1, 2 ) ) );
void ert_vprintMessage( const char* formatA, va_list argumentsA );

using ert_TextFPtr = void ( * )( const char* textA );
extern ert_TextFPtr ert_terminationFunction; // takes the last text in place of standard error; the process ends anyway
extern ert_TextFPtr ert_messageFunction;

// The text of the last error of this thread, until a module has run again.
void ert_setTerminationMessage( const char* textA );
const char* ert_terminationMessage();
[[noreturn]] void ert_terminate();
void ert_initRuntime();

// What a raise function raises. The text begins with the name of the error's class.
class ert_Error
{
public:
    ert_Error() = default;
    ert_Error( const ert_Error& ) = default;
    ert_Error& operator=( const ert_Error& ) = default;
    virtual ~ert_Error() { ert_setTerminationMessage( "" ); }
    virtual const char* className() const { return "ert_Error"; }
    const char* message() const { return messageE.c_str(); }
    void format( const char* formatA, va_list argumentsA ); // sets the message only
    [[noreturn]] void raise( const char* formatA, va_list argumentsA );

private:
    std::string messageE;
};

class ert_RangeError : public ert_Error
{
public:
    const char* className() const override { return "ert_RangeError"; }
};

class ert_NotImplementedError : public ert_Error
{
public:
    const char* className() const override { return "ert_NotImplementedError"; }
};

class esm_Error : public ert_Error
{
public:
    const char* className() const override { return "esm_Error"; }
};

class esm_AccessError : public esm_Error
{
public:
    const char* className() const override { return "esm_AccessError"; }
};

class esm_HandleError : public esm_Error
{
public:
    const char* className() const override { return "esm_HandleError"; }
};

class esm_NotFoundError : public esm_Error
{
public:
    const char* className() const override { return "esm_NotFoundError"; }
};

class esm_BoundsError : public esm_Error
{
public:
    const char* className() const override { return "esm_BoundsError"; }
};

// While one exists, errors of its thread are thrown.
class ert_ErrorScope
{
public:
    ert_ErrorScope() { ++openE; }
    ~ert_ErrorScope() { --openE; }
    static bool isOpen() { return openE > 0; }

private:
    static thread_local int32 openE;
};

// Runs workA(). False when it raised an error, whose text is then in textA.
template<class Work>
bool ert_attempt( const Work& workA, std::string& textA )
{
    ert_ErrorScope scope;
    try
    {
        workA();
        return true;
    }
    catch( const ert_Error& errorA )
    {
        textA = errorA.message();
    }
    catch( const std::bad_alloc& )
    {
        textA = "out of memory";
    }
    return false;
}
