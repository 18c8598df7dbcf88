#pragma once

#include "ebs_ClassId.h"

// Starts the base library and the streams. Every library starts those that it needs; the first call must be over before
// other threads use the library.
void ebs_initLibrary();
ebs_Object* ebs_create( uint32 classIdA );
