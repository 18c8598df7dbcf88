#include "ebs_lib.h"

#include "ebs_Complex.h"
#include "esm_StreamRef.h"

#define K_LIBRARY ebs
#define K_TYPE 0
#include "ebs_ClassList.h"
K_START( ebs_initLibrary, esm_initLibrary, ebs_initPhaseTables )

const ebs_ClassId& ebs_Object::record()
{
    return classTable[11];
}
