/*
 * Sets the library and its start function for the shared ebs_ClassTest.h.
 */
#include "egp_lib.h"

#define K_LIBRARY egp
#define K_INIT egp_init
#include "ebs_ClassTest.h"
