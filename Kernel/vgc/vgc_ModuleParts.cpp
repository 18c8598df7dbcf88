/*
 * Stores the given probability under id 1 and its complement under id 2: 0.3 leaves 0.7.
 */
#include "vgc_ModuleParts.h"

#include "ebs_ScalarObj.h"
#include "epi_CommonDCR.h"

void vgc_setClassInfo( epi_CommonDCR& carrierA, float probabilityA )
{
    auto& classInfo = carrierA.set<ebs_ObjectSet>( epi_CLASS_INFO );
    classInfo.set( 1, ebs_FloatObj( probabilityA ) );
    classInfo.set( 2, ebs_FloatObj( 1 - probabilityA ) );
}
