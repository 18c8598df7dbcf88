/*
 * Runs the shared class test on egr, whose settings have to be defined before the include.
 */
#include "egr_lib.h"

#define K_LIBRARY egr
#define K_INIT egr_init
#include "ebs_ClassTest.h"
