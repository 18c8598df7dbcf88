/*
 * Puts the classes of this library through the common class test.
 */
#include "vgc_lib.h"

#define K_LIBRARY vgc
#define K_INIT vgc_initLib
#include "ebs_ClassTest.h"
