#pragma once

#include "ebs_ClassId.h"

void vfs_initLib(); // starts the library and those that it needs
ebs_Object* vfs_create( uint32 classIdA );
