/*
 * The short forms make a result, an image of the input's class or a new vector, and let the
 * virtual overloads fill it.
 */
#include "eim_ImageTrafo.h"

#include "ets_FloatVec.h"

bool eim_ImageTrafo::isSupported( const ebs_ClassId&, const ebs_ClassId& ) const
{
    return false;
}

ebs_ObjectRef eim_ImageTrafo::process( const eim_Image& inImageA ) const
{
    ebs_ObjectRef out( inImageA.classId() );
    process( inImageA, out.object<eim_Image>() );
    return out;
}

ets_FloatVec eim_ImageVecMap::map( const eim_Image& imageA ) const
{
    ets_FloatVec vec;
    map( imageA, vec );
    return vec;
}
