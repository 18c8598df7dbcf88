#include "ets_Line.h"

#include "ebs_Fields.h"

#include <limits>

double ets_Line::intersectParam( const ets_Line& otherA ) const
{
    const ets_Double2DVec normal( -otherA.direction.y, otherA.direction.x );
    const double approach = direction.dot( normal );
    if( std::fabs( approach ) < 2.938736052218037e-39 )
        return std::numeric_limits<float>::max();
    return ets_double2DVecDiff( otherA.start, start ).dot( normal ) / approach;
}

void ets_Line::fields( ebs_Fields& f )
{
    f( "start = ", start );
    f( "direction = ", direction );
}
