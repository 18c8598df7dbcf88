#pragma once

#include "ebs_ClassId.h"

void vtr_initLib(); // starts the library and those that it needs
ebs_Object* vtr_create( uint32 classIdA );
