/*
 * Sets up the shared class tests of ebs_ClassTest.h for the vfr library.
 */
#include "vfr_lib.h"

#define K_LIBRARY vfr
#define K_INIT vfr_initLib
#include "ebs_ClassTest.h"
