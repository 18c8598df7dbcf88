#include "eim_lib.h"

#include "egr_lib.h"
#include "ets_lib.h"

#define K_LIBRARY eim
#define K_TYPE 4
#include "ebs_ClassList.h"
K_START( eim_init, ets_initLibrary, egr_init )
