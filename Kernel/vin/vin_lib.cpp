#include "vin_lib.h"

#include "eim_lib.h"
#include "enn_lib.h"
#include "ets_lib.h"
#include "vbs_lib.h"
#include "vlf_lib.h"

#define K_LIBRARY vin
#define K_TYPE 1074
#include "vbs_ClassList.h"
K_START( vin_initLib, eim_init, enn_initLib, ets_initLibrary, vbs_initLib, vlf_initLib )
