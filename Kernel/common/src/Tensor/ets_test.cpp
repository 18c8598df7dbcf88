#include "ets_lib.h"

#define K_LIBRARY ets
#define K_INIT ets_initLibrary
#include "ebs_ClassTest.h"
