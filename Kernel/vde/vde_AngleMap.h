#pragma once

#include "ebs_FloatArr.h"

// Corrects angles by straight pieces between known ones, the same for both signs. Beyond the last one it goes on to 90.
class vde_AngleMap
{
public:
    float map( float angleA ) const;

protected:
    void anchorFields( ebs_Fields& f );

private:
    ebs_FloatArr srcArrE; // rising
    ebs_FloatArr dstArrE;
};
