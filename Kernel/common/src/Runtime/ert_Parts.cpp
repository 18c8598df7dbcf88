/*
 * Shares numbered parts among threads. All of them run the same loop, which takes the next number
 * under a mutex, asks whether the work is cancelled and does the part. The first error stops the
 * handing out, and the caller rethrows it after all threads have ended.
 */
#include "ert_Parts.h"

#include "ert_Error.h"

#include <exception>
#include <mutex>
#include <optional>
#include <thread>

ert_ThreadsFPtr ert_threadsFunction = nullptr;

static thread_local const std::function<bool()>* isCancelled = nullptr;

ert_CancelScope::ert_CancelScope( const std::function<bool()>& isCancelledA ) : outerE( isCancelled )
{
    isCancelled = &isCancelledA;
}
ert_CancelScope::~ert_CancelScope()
{
    // Restores the outer function, so nested scopes must end in reverse order. Only the innermost
    // is asked.
    isCancelled = outerE;
}

void ert_shareParts( int32 countA, const ert_PartFunction& workA, const std::function<ert_PartFunction()>& helperA )
{
    const std::thread::id caller = std::this_thread::get_id();
    // This and the next value are thread-local, so they are read here, on the caller, and passed
    // on to the helpers.
    const bool throwsErrors = ert_ErrorScope::isOpen();
    const std::function<bool()>* const isCancelledHere = isCancelled;
    std::mutex mutex;
    int32 next = 0, failed = countA;
    std::exception_ptr error;

    const auto work = [&]
    {
        std::optional<ert_ErrorScope> scope;
        // Without a scope of its own, an error on a helper thread would end the process instead of
        // reaching the catch below.
        if( throwsErrors )
            scope.emplace();
        ert_PartFunction own;
        while( true )
        {
            int32 part;
            {
                const std::lock_guard<std::mutex> lock( mutex );
                if( next >= countA || error )
                    return;
                part = next++;
            }
            try
            {
                if( isCancelledHere && ( *isCancelledHere )() )
                    ert_raiseError( "nobody waits for the result any more" );
                // Made at the first part, so a thread that gets none never calls helperA(). Inside
                // the try, a failure of helperA() counts as one of this part.
                if( !own )
                    own = !helperA || std::this_thread::get_id() == caller ? workA : helperA();
                own( part );
            }
            catch( ... )
            {
                const std::lock_guard<std::mutex> lock( mutex );
                // Numbers are given out in rising order, so all lower parts have begun already. If
                // part 5 fails and then part 2, the error of part 2 replaces it.
                if( part < failed )
                {
                    failed = part;
                    error = std::current_exception();
                }
            }
        }
    };
    if( ert_threadsFunction && countA > 1 )
        ert_threadsFunction( work );
    else
        work();
    if( error )
        std::rethrow_exception( error );
}
