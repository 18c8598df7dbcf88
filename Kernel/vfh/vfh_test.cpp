/*
 * Names the library and its start function for the shared class test.
 */
#include "vfh_lib.h"

#define K_LIBRARY vfh
#define K_INIT vfh_initLib
#include "ebs_ClassTest.h"
