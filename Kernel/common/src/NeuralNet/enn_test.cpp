/*
 * Runs the common class test on the enn library.
 */
#include "enn_lib.h"

// Both names must be defined before the include.
#define K_LIBRARY enn
#define K_INIT enn_initLib
#include "ebs_ClassTest.h"
