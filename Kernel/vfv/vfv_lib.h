#pragma once

#include "ebs_ClassId.h"

void vfv_initLib(); // starts the library and those that it needs
ebs_Object* vfv_create( uint32 classIdA );
