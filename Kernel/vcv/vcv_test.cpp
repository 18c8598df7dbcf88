#include "vcv_lib.h"

#define K_LIBRARY vcv
#define K_INIT vcv_initLib
#include "ebs_ClassTest.h"
