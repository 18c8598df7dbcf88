#include "vcl_lib.h"

#define K_LIBRARY vcl
#define K_INIT vcl_initLib
#include "ebs_ClassTest.h"
