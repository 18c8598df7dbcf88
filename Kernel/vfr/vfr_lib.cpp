/*
 * Defines vfr_initLib() by macros, with the start functions of the libraries that this one builds
 * on.
 */
#include "vfr_lib.h"

#include "epi_lib.h"
#include "vbf_lib.h"
#include "vbs_lib.h"
#include "vcv_lib.h"
#include "vde_lib.h"
#include "vfs_lib.h"
#include "vpf_lib.h"

#define K_LIBRARY vfr
#define K_TYPE 1025
#include "vbs_ClassList.h"
K_START( vfr_initLib, vbs_initLib, vfs_initLib, vde_initLib, epi_initLib, vbf_initLib, vpf_initLib, vcv_initLib )
