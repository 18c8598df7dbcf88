#pragma once

#include "ebs_ClassId.h"

void vpt_initLib(); // starts the library and those that it needs
ebs_Object* vpt_create( uint32 classIdA );
