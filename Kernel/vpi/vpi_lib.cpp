/*
 * Sets up the vpi library on top of vbs and eim.
 */
#include "vpi_lib.h"

#include "eim_lib.h"
#include "vbs_lib.h"

#define K_LIBRARY vpi
#define K_TYPE 1069
#include "vbs_ClassList.h"
K_START( vpi_initLib, vbs_initLib, eim_init )
