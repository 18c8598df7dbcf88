#include "vbf_lib.h"

#define K_LIBRARY vbf
#define K_INIT vbf_initLib
#include "ebs_ClassTest.h"
