#include "vcv_lib.h"

#include "epi_lib.h"
#include "vbs_lib.h"
#include "vde_lib.h"

#define K_LIBRARY vcv
#define K_TYPE 1070
#include "vbs_ClassList.h"
K_START( vcv_initLib, epi_initLib, vbs_initLib, vde_initLib )
