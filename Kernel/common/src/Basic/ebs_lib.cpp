#include "ebs_lib.h"

#include "ebs_Complex.h"
#include "esm_StreamRef.h"

#define K_LIBRARY ebs
#define K_TYPE 0
#include "ebs_ClassList.h"
K_START( ebs_initLib, esm_initLibrary, ebs_initPhaseTables )

void ebs_initLibrary()
{
    ebs_initLib();
}

const ebs_ClassId& ebs_Object::record()
{
    return classTable[11];
}
