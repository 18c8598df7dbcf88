#include "vqc_lib.h"

#define K_LIBRARY vqc
#define K_INIT vqc_initLib
#include "ebs_ClassTest.h"
