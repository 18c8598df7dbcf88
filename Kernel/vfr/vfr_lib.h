#pragma once

#include "ebs_ClassId.h"

void vfr_initLib(); // starts the library and those that it needs
ebs_Object* vfr_create( uint32 classIdA );
