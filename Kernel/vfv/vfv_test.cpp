/*
 * Names the library and its start function for ebs_ClassTest.h, which therefore comes last.
 */
#include "vfv_lib.h"

#define K_LIBRARY vfv
#define K_INIT vfv_initLib
#include "ebs_ClassTest.h"
