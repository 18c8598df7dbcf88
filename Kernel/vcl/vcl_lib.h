#pragma once

#include "ebs_ClassId.h"

void vcl_initLib(); // starts the library and those that it needs
ebs_Object* vcl_create( uint32 classIdA );
