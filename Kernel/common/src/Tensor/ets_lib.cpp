#include "ets_lib.h"

#include "ebs_lib.h"

#define K_LIBRARY ets
#define K_TYPE 1
#include "ebs_ClassList.h"
K_START( ets_initLibrary, ebs_initLibrary )
