#pragma once

#include "ebs_Object.h"

// Two ends between which a control from 0 to 1, as quality or smoothness, chooses a value: the control 1 gives the
// first one. Text may also hold it as "[ min, max ]".
class vtr_Range : public ebs_Object
{
    K_OBJECT( vtr_Range )
    vtr_Range() = default;
    vtr_Range( float minA, float maxA ) : min( minA ), max( maxA ) {}
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vtr_Range>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    esm_InStream& read( esm_InStream& inA ) override;

    float at( float controlA ) const { return max + ( min - max ) * controlA; }
    float width() const { return max - min; }

    float min = 0;
    float max = 0;
};
