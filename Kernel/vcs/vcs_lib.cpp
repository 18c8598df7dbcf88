#include "vcs_lib.h"

#include "evc_lib.h"
#include "vbs_lib.h"

#define K_LIBRARY vcs
#define K_TYPE 1062
#include "vbs_ClassList.h"
K_START( vcs_initLib, evc_initLib, vbs_initLib )
