#include "vcv_SizeShift.h"

#include "ert_Error.h"

#include <algorithm>
#include <cmath>

double vcv_SizeShift::of( double sizeA ) const
{
    return a - b * std::log10( std::max( std::min( sizeA, double( clusterSizeCap ) ), 1.0 ) );
}

void vcv_SizeShift::check( const char* signatureA ) const
{
    const ert_Check demand{ signatureA };
    demand( clusterSizeCap >= 1, "clusterSizeCapE < 1" );
    demand( b >= 0, "bE < 0" );
    demand( tMax + a <= 1, "tMaxE + aE > 1.0" );
    demand( tMin + a - b * std::log10( double( clusterSizeCap ) ) >= 0,
            "tMinE + aE - bE * log10( double( clusterSizeCapE ) ) < 0.0" );
}
