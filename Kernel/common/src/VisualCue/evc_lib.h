#pragma once

#include "ebs_ClassId.h"

void evc_initLib(); // starts the library and those that it needs
ebs_Object* evc_create( uint32 classIdA );
