/*
 * Applies the shared class test to the library that vlf_initLib starts.
 */
#include "vlf_lib.h"

#define K_LIBRARY vlf
#define K_INIT vlf_initLib
#include "ebs_ClassTest.h"
