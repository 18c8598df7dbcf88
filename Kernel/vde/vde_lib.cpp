#include "vde_lib.h"

#include "egp_lib.h"
#include "eim_lib.h"
#include "epi_lib.h"
#include "vbs_lib.h"

#define K_LIBRARY vde
#define K_TYPE 1055
#include "vbs_ClassList.h"
K_START( vde_initLib, egp_init, eim_init, epi_initLib, vbs_initLib )
