#include "vde_lib.h"

#define K_LIBRARY vde
#define K_INIT vde_initLib
#include "ebs_ClassTest.h"
