#include "vcl_lib.h"

#include "epi_lib.h"
#include "vbs_lib.h"
#include "vde_lib.h"

#define K_LIBRARY vcl
#define K_TYPE 1066
#include "vbs_ClassList.h"
K_START( vcl_initLib, epi_initLib, vde_initLib, vbs_initLib )
