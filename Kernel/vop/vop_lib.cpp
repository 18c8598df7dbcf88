/*
 * Sets up the vop library's start function and class list through macros.
 */
#include "vop_lib.h"

#include "egp_lib.h"
#include "eim_lib.h"
#include "ets_lib.h"
#include "vbs_lib.h"

#define K_LIBRARY vop
#define K_TYPE 1068
#include "vbs_ClassList.h"
K_START( vop_initLib, vbs_initLib, ets_initLibrary, eim_init, egp_init )
