#pragma once

#include "ets_Float2DVecArr.h"
#include "ets_FloatRect.h"

// A triangle of a face model. What it tells about the plane leaves out z.
class ets_Triangle3D : public ebs_Object
{
    K_OBJECT( ets_Triangle3D )
    void fields( ebs_Fields& f ) override;
    bool operator==( const ebs_Object& objectA ) const override;
    void set( const ets_Int3DVec& indicesA, const ets_Float3DVecArr& pointsA );
    void set( const ets_Int3DVec& indicesA, const ets_Float2DVecArr& pointsA ); // with z = 0

    ets_FloatRect boundingRect() const;
    bool inside( const ets_Float2DVec& pA ) const;
    ets_Float2DAlt alt( const ets_Triangle3D& otherA ) const; // carries the corners onto those of the other

    ets_Float3DVec p1;
    ets_Float3DVec p2;
    ets_Float3DVec p3;
};
