/*
 * Generates the library's start function, naming the two it depends on.
 */
#include "egc_lib.h"

#include "enn_lib.h"
#include "evc_lib.h"

#define K_LIBRARY egc
#define K_TYPE 22
#include "ebs_ClassList.h"
K_START( egc_initLib, evc_initLib, enn_initLib )
