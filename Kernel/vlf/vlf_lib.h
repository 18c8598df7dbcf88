#pragma once

#include "ebs_ClassId.h"

void vlf_initLib(); // starts the library and those that it needs
ebs_Object* vlf_create( uint32 classIdA );
