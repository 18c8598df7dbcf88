#pragma once

#include "ets_Float3DVec.h"
#include "ets_FloatRect.h"

class egp_SpatialGraph;

// How the rectangle around a face follows from its landmarks.
class vde_BoxParam : public ebs_Object
{
    K_OBJECT( vde_BoxParam )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_BoxParam>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    ets_FloatRect box( const egp_SpatialGraph& graphA ) const;

    float aspectRatio = 1;
    float scale = 1;           // the sides, relative to how far the landmarks spread
    ets_Float2DVec offset;     // of the centre, relative to the sides
    ets_Float3DVec poseOffset; // the same, turning with the head
};
