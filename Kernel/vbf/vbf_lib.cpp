#include "vbf_lib.h"

#include "eim_lib.h"
#include "vde_lib.h"

#define K_LIBRARY vbf
#define K_TYPE 1046
#include "vbs_ClassList.h"
K_START( vbf_initLib, eim_init, vde_initLib )
