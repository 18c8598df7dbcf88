/*
 * Defines the start of the library and names the five libraries that it needs.
 */
#include "vlf_lib.h"

#include "vcl_lib.h"
#include "vde_lib.h"
#include "vop_lib.h"
#include "vtp_lib.h"
#include "vtr_lib.h"

#define K_LIBRARY vlf
#define K_TYPE 1061
#include "vbs_ClassList.h"
K_START( vlf_initLib, vde_initLib, vcl_initLib, vop_initLib, vtp_initLib, vtr_initLib )
