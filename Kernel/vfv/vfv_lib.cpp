/*
 * Hands the library's name and type to vbs_ClassList.h, and ties vfv_initLib to vfr_initLib.
 */
#include "vfv_lib.h"

#include "vfr_lib.h"

#define K_LIBRARY vfv
#define K_TYPE 1064
#include "vbs_ClassList.h"
K_START( vfv_initLib, vfr_initLib )
