#pragma once

#include "ebs_ClassId.h"

void est_initLibrary(); // starts the library and those that it needs
ebs_Object* est_create( uint32 classIdA );
