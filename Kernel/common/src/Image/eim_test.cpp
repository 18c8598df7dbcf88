#include "eim_lib.h"

#define K_LIBRARY eim
#define K_INIT eim_init
#include "ebs_ClassTest.h"
