#include "ege_lib.h"

#define K_LIBRARY ege
#define K_INIT ege_init
#include "ebs_ClassTest.h"
