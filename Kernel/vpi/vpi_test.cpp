/*
 * Applies the shared class tests to library vpi, with vpi_initLib as its start.
 */
#include "vpi_lib.h"

#define K_LIBRARY vpi
#define K_INIT vpi_initLib
#include "ebs_ClassTest.h"
