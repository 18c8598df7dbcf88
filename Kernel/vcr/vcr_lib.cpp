#include "vcr_lib.h"

#include "evc_lib.h"
#include "vbs_lib.h"
#include "vcv_lib.h"

#define K_LIBRARY vcr
#define K_TYPE 1073
#include "vbs_ClassList.h"
K_START( vcr_initLib, evc_initLib, vbs_initLib, vcv_initLib )
