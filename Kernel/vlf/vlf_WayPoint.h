#pragma once

#include "ebs_ObjectStack.h"
#include "ets_Float2DVec.h"

// A place that a search came to, and what was found there.
class vlf_WayPoint : public ebs_Object
{
    K_OBJECT( vlf_WayPoint )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_WayPoint>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    using ebs_Object::reset;
    void reset( const ets_Float2DVec& posA ); // keeps scale and pose

    ets_Float2DVec pos;
    float activity = 0;
    int32 stage = 0;
    int32 status = 0;
    float confidence = 0;
    float lScale = 0;
    float roll = 0;
    float tilt = 0;
    float pan = 0;
    ebs_State<ebs_ObjectStack> objectStack; // scratch objects of whoever searches
};
