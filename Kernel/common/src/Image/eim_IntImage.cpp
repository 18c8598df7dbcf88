/*
 * Instantiates the image templates for int32 and lists the version before the pixels.
 */
#include "eim_IntImage.h"

#include "eim_NumberImage.hpp"

template class eim_TypedImage<int32>;
template class eim_NumberImage<int32>;

void eim_IntImage::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE, ebs_VALUE );
    pixels( f, false );
}
