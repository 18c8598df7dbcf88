#pragma once

#include "ebs_ClassId.h"

void enn_initLib(); // starts the library and those that it needs
ebs_Object* enn_create( uint32 classIdA );
