#pragma once

#include "ebs_ClassId.h"

void vde_initLib(); // starts the library and those that it needs
ebs_Object* vde_create( uint32 classIdA );
