#pragma once

#include "ebs_ClassId.h"

void egc_initLib(); // starts the library and those that it needs
ebs_Object* egc_create( uint32 classIdA );
