// ebs_ClassList.h for a library of the vision branch.

#include "vbs_lib.h"

#define K_REGISTER vbs_registerLib
#include "ebs_ClassList.h"
