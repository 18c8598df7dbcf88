#include "vcf_lib.h"

#include "vde_lib.h"

#define K_LIBRARY vcf
#define K_TYPE 1063
#include "vbs_ClassList.h"
K_START( vcf_initLib, vde_initLib )
