/*
 * Starts this library together with the three it builds on.
 */
#include "vgc_lib.h"

#include "vbs_lib.h"
#include "vcl_lib.h"
#include "vfr_lib.h"

#define K_LIBRARY vgc
#define K_TYPE 1060
#include "vbs_ClassList.h"
K_START( vgc_initLib, vbs_initLib, vcl_initLib, vfr_initLib )
