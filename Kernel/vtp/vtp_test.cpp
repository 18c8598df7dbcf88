#include "vtp_lib.h"

#define K_LIBRARY vtp
#define K_INIT vtp_initLib
#include "ebs_ClassTest.h"
