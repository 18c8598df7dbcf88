#include "vin_lib.h"

#define K_LIBRARY vin
#define K_INIT vin_initLib
#include "ebs_ClassTest.h"
