#pragma once

#include "ebs_ClassId.h"

void vcf_initLib(); // starts the library and those that it needs
ebs_Object* vcf_create( uint32 classIdA );
