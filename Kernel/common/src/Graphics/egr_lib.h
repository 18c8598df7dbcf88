#pragma once

#include "ebs_ClassId.h"

void egr_init(); // starts the library and those that it needs
ebs_Object* egr_create( uint32 classIdA );
