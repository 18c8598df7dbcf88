#pragma once

#include "ebs_ClassId.h"

void vqc_initLib(); // starts the library and those that it needs
ebs_Object* vqc_create( uint32 classIdA );
