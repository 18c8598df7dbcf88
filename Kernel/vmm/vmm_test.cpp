#include "vmm_lib.h"

#define K_LIBRARY vmm
#define K_INIT vmm_initLib
#include "ebs_ClassTest.h"
