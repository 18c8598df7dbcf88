#pragma once

#include "ebs_ClassId.h"

void vpi_initLib(); // starts the library and those that it needs
ebs_Object* vpi_create( uint32 classIdA );
