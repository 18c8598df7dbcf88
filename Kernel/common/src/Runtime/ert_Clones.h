#pragma once

#include "ert_Types.h"

// Two neighbouring bytes, read as one word wherever they lie. The first one is the lower half.
using ert_BytePair __attribute__( ( aligned( 1 ), may_alias ) ) = uint16;

// Before a function with a plain loop over many numbers: compiles it for several processors, of which the fitting one
// is chosen when the library is loaded. Results are the same on all of them. Where one processor is the rule, or a
// sanitizer would run too early, it is nothing.
#if defined( __x86_64__ ) && defined( __GNUC__ ) && !defined( __clang__ ) && !defined( __SANITIZE_ADDRESS__ ) &&       \
    !defined( __SANITIZE_THREAD__ )
#define ERT_CLONES __attribute__( ( target_clones( "avx2", "sse4.1", "default" ) ) )
#else
#define ERT_CLONES
#endif
