#pragma once

#include "ebs_ClassId.h"

void vtp_initLib(); // starts the library and those that it needs
ebs_Object* vtp_create( uint32 classIdA );
