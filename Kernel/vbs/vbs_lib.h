#pragma once

#include "ebs_ClassId.h"

void vbs_initLib(); // starts the library and those that it needs
ebs_Object* vbs_create( uint32 classIdA );

// Registers a library of the vision branch, as ebs_registerLib() does one of the kernel's.
void vbs_registerLib( ebs_LibType libTypeA, ebs_ClassId* classIdArrA, int32 sizeA, ebs_CreateFPtr createFPtrA );
