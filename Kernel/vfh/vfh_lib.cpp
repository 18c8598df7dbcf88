/*
 * Hands the library's name, type number and needed libraries to macros.
 */
#include "vfh_lib.h"

#include "epi_lib.h"
#include "vfr_lib.h"
#include "vfs_lib.h"

#define K_LIBRARY vfh
#define K_TYPE 1045
#include "vbs_ClassList.h"
K_START( vfh_initLib, vfr_initLib, vfs_initLib, epi_initLib )
