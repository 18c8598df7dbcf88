#pragma once

#include "ebs_ClassId.h"

void vbf_initLib(); // starts the library and those that it needs
ebs_Object* vbf_create( uint32 classIdA );
