#pragma once

#include "eim_NumberImage.h"

// Counts and integral images. Sums wrap around; numbers with a fraction are cut toward zero.
class eim_IntImage : public eim_NumberImage<int32>
{
    K_OBJECT( eim_IntImage, eim_Image )
    void fields( ebs_Fields& f ) override;

protected:
    bool convert( const ebs_Object& objectA ) { return convertImage( objectA ); }
};
