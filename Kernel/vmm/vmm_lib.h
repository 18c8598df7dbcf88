#pragma once

#include "ebs_ClassId.h"

void vmm_initLib(); // starts the library and those that it needs
ebs_Object* vmm_create( uint32 classIdA );
