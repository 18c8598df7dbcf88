#pragma once

#include "ebs_ClassId.h"

void vcv_initLib(); // starts the library and those that it needs
ebs_Object* vcv_create( uint32 classIdA );
