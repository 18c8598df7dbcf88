#pragma once

// Before a function with plain loops over many numbers: compiles it for newer processors, too; the fitting one is
// chosen when the library is loaded. The results are the same on all. Where one processor is the rule, or a sanitizer
// would run too early, it is nothing.
#if defined(__x86_64__) && defined(__GNUC__) && !defined(__clang__) && !defined(__SANITIZE_ADDRESS__) && \
    !defined(__SANITIZE_THREAD__)
#define PROCESSOR_CLONES __attribute__((target_clones("avx2", "default")))
#else
#define PROCESSOR_CLONES
#endif
