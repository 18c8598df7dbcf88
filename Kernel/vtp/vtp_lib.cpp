#include "vtp_lib.h"

#include "egp_lib.h"
#include "vbs_lib.h"
#include "vde_lib.h"

#define K_LIBRARY vtp
#define K_TYPE 1071
#include "vbs_ClassList.h"
K_START( vtp_initLib, egp_init, vbs_initLib, vde_initLib )
