/*
 * Sets up the class list of egr, with ets_initLibrary given as the start it builds on.
 */
#include "egr_lib.h"

#include "ets_lib.h"

#define K_LIBRARY egr
#define K_TYPE 2
#include "ebs_ClassList.h"
K_START( egr_init, ets_initLibrary )
