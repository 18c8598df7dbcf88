#include "vcr_lib.h"

#define K_LIBRARY vcr
#define K_INIT vcr_initLib
#include "ebs_ClassTest.h"
