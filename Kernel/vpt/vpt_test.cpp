#include "vpt_lib.h"

#define K_LIBRARY vpt
#define K_INIT vpt_initLib
#include "ebs_ClassTest.h"
