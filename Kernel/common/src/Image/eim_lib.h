#pragma once

#include "ebs_ClassId.h"

void eim_init(); // starts the library and those that it needs
ebs_Object* eim_create( uint32 classIdA );
