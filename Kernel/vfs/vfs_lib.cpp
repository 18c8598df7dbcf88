#include "vfs_lib.h"

#include "epi_lib.h"
#include "est_lib.h"
#include "vbs_lib.h"

#define K_LIBRARY vfs
#define K_TYPE 1043
#include "vbs_ClassList.h"
K_START( vfs_initLib, vbs_initLib, epi_initLib, est_initLibrary )
