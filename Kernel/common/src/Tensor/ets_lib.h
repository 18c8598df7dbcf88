#pragma once

#include "ebs_ClassId.h"

void ets_initLibrary(); // starts the library and those that it needs
ebs_Object* ets_create( uint32 classIdA );
