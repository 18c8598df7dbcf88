#include "vtr_lib.h"

#define K_LIBRARY vtr
#define K_INIT vtr_initLib
#include "ebs_ClassTest.h"
