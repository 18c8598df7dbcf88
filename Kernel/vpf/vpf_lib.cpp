#include "vpf_lib.h"

#include "vbf_lib.h"

#define K_LIBRARY vpf
#define K_TYPE 1052
#include "vbs_ClassList.h"
K_START( vpf_initLib, vbf_initLib )
