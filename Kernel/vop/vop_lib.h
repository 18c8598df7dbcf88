#pragma once

#include "ebs_ClassId.h"

void vop_initLib(); // starts the library and those that it needs
ebs_Object* vop_create( uint32 classIdA );
