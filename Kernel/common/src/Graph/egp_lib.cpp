/*
 * Configures the class list for egp and ties egp_init to ege_init.
 */
#include "egp_lib.h"

#include "ege_lib.h"

#define K_LIBRARY egp
#define K_TYPE 7
#include "ebs_ClassList.h"
K_START( egp_init, ege_init )
