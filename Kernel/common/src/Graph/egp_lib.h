#pragma once

#include "ebs_ClassId.h"

void egp_init(); // starts the library and those that it needs
ebs_Object* egp_create( uint32 classIdA );
