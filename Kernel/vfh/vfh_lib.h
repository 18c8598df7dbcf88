#pragma once

#include "ebs_ClassId.h"

void vfh_initLib(); // starts the library and those that it needs
ebs_Object* vfh_create( uint32 classIdA );
