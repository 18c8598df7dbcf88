#include "est_lib.h"

#define K_LIBRARY est
#define K_INIT est_initLibrary
#include "ebs_ClassTest.h"
