#include "vtr_lib.h"

#include "egc_lib.h"
#include "epi_lib.h"
#include "vde_lib.h"

#define K_LIBRARY vtr
#define K_TYPE 1065
#include "vbs_ClassList.h"
K_START( vtr_initLib, epi_initLib, egc_initLib, vde_initLib )
