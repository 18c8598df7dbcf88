#include "evc_lib.h"

#include "egp_lib.h"
#include "eim_lib.h"

#define K_LIBRARY evc
#define K_TYPE 21
#include "ebs_ClassList.h"
K_START( evc_initLib, eim_init, egp_init )
