#pragma once

#include "ert_Types.h"

#include <functional>

// Work in parts that several threads share: each takes the next part that is left.
using ert_PartFunction = std::function<void( int32 partA )>;

// Does the parts from 0 to countA - 1 and returns when all are done. The calling thread does its own by workA(). Others
// that the program lends do theirs by what helperA() makes for each of them, or else by workA().
// After an error no more parts begin, and the calling thread raises the error of the first part that had one.
void ert_shareParts( int32 countA, const ert_PartFunction& workA,
                     const std::function<ert_PartFunction()>& helperA = {} );

// Runs workA() on the calling thread and others, and returns when all of them have ended. Without such a function the
// calling thread works alone.
using ert_ThreadsFPtr = void ( * )( const std::function<void()>& workA );
extern ert_ThreadsFPtr ert_threadsFunction;

// While one exists, what its thread does in parts asks before each of them, on any thread, and ends in an error once
// nobody waits for the result. The function stays the caller's.
class ert_CancelScope
{
public:
    explicit ert_CancelScope( const std::function<bool()>& isCancelledA );
    ~ert_CancelScope();
    ert_CancelScope( const ert_CancelScope& ) = delete;

private:
    const std::function<bool()>* outerE;
};
