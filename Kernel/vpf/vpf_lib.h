#pragma once

#include "ebs_ClassId.h"

void vpf_initLib(); // starts the library and those that it needs
ebs_Object* vpf_create( uint32 classIdA );
