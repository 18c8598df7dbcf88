#include "vcs_lib.h"

#define K_LIBRARY vcs
#define K_INIT vcs_initLib
#include "ebs_ClassTest.h"
