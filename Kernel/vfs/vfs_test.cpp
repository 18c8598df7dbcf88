#include "vfs_lib.h"

#define K_LIBRARY vfs
#define K_INIT vfs_initLib
#include "ebs_ClassTest.h"
