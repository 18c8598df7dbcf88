/*
 * Stores the three-dimensional vectors as tuples and normalizes the float one in place, leaving a
 * zero vector alone to avoid dividing by 0.
 */
#include "ets_Float3DVec.h"

#include "ets_Tuple.h"

void ets_Float3DVec::fields( ebs_Fields& f )
{
    ets_tuple( f, x, y, z );
}
void ets_Double3DVec::fields( ebs_Fields& f )
{
    ets_tuple( f, x, y, z );
}
void ets_Int3DVec::fields( ebs_Fields& f )
{
    ets_tuple( f, x, y, z );
}

ets_Float3DVec& ets_Float3DVec::normalize()
{
    const float length = float( norm() );
    if( length != 0 )
        *this *= 1 / length;
    return *this;
}
