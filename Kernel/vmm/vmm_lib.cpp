#include "vmm_lib.h"

#include "evc_lib.h"
#include "vbs_lib.h"
#include "vcv_lib.h"

#define K_LIBRARY vmm
#define K_TYPE 1072
#include "vbs_ClassList.h"
K_START( vmm_initLib, evc_initLib, vbs_initLib, vcv_initLib )
