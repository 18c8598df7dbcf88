#pragma once

#include "ebs_ClassId.h"

void vgc_initLib(); // starts the library and those that it needs
ebs_Object* vgc_create( uint32 classIdA );
