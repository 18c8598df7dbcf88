#pragma once

#include "ebs_ClassId.h"

void vcs_initLib(); // starts the library and those that it needs
ebs_Object* vcs_create( uint32 classIdA );
