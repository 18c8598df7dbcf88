#include "ebs_lib.h"

#include "esm_StreamRef.h"

#define K_LIBRARY ebs
#define K_TYPE 0
#include "ebs_ClassList.h"
K_START( ebs_initLib, esm_initLibrary )

void ebs_initLibrary()
{
    ebs_initLib();
}

const ebs_ClassId& ebs_Object::record()
{
    return classTable[11];
}
