#include "est_lib.h"

#include "ets_lib.h"

#define K_LIBRARY est
#define K_TYPE 12
#include "ebs_ClassList.h"
K_START( est_initLibrary, ets_initLibrary )
