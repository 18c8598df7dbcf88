#pragma once

#include "ebs_ClassId.h"

void vin_initLib(); // starts the library and those that it needs
ebs_Object* vin_create( uint32 classIdA );
