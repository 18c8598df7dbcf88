#include "ebs_lib.h"

#define K_LIBRARY ebs
#define K_INIT ebs_initLibrary
#include "ebs_ClassTest.h"
