#include "vpt_lib.h"

#include "evc_lib.h"
#include "vbs_lib.h"
#include "vde_lib.h"
#include "vpi_lib.h"

#define K_LIBRARY vpt
#define K_TYPE 1067
#include "vbs_ClassList.h"
K_START( vpt_initLib, vbs_initLib, vde_initLib, vpi_initLib, evc_initLib )
