#pragma once

#include "ebs_ClassId.h"

void vcr_initLib(); // starts the library and those that it needs
ebs_Object* vcr_create( uint32 classIdA );
