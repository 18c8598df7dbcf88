/*
 * Applies the shared class tests to the vop library.
 */
#include "vop_lib.h"

#define K_LIBRARY vop
#define K_INIT vop_initLib
#include "ebs_ClassTest.h"
