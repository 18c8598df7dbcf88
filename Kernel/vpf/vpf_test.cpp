#include "vpf_lib.h"

#define K_LIBRARY vpf
#define K_INIT vpf_initLib
#include "ebs_ClassTest.h"
