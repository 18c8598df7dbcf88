/*
 * Builds the class list of the enn library and its start function.
 */
#include "enn_lib.h"

#include "ets_lib.h"

// Both macros must stand before the include, which reads them.
#define K_LIBRARY enn
#define K_TYPE 13
#include "ebs_ClassList.h"
K_START( enn_initLib, ets_initLibrary )
