/*
 * Sets up the shared class test for this library.
 */
#include "egc_lib.h"

#define K_LIBRARY egc
#define K_INIT egc_initLib
#include "ebs_ClassTest.h"
