#include "vqc_lib.h"

#include "vbs_lib.h"
#include "vfr_lib.h"
#include "vop_lib.h"
#include "vpt_lib.h"

#define K_LIBRARY vqc
#define K_TYPE 1059
#include "vbs_ClassList.h"
K_START( vqc_initLib, vbs_initLib, vfr_initLib, vpt_initLib, vop_initLib )
