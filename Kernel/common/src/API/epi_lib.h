#pragma once

#include "ebs_ClassId.h"

void epi_initLib(); // starts the library and those that it needs
ebs_Object* epi_create( uint32 classIdA );
