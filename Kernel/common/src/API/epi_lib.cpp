#include "epi_lib.h"

#include "egc_lib.h"

#define K_LIBRARY epi
#define K_TYPE 11
#include "ebs_ClassList.h"
K_START( epi_initLib, egc_initLib )
