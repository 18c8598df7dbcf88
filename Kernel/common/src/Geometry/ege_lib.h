#pragma once

#include "ebs_ClassId.h"

void ege_init(); // starts the library and those that it needs
ebs_Object* ege_create( uint32 classIdA );
