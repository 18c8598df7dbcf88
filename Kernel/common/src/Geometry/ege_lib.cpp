#include "ege_lib.h"

#include "ets_lib.h"

#define K_LIBRARY ege
#define K_TYPE 3
#include "ebs_ClassList.h"
K_START( ege_init, ets_initLibrary )
