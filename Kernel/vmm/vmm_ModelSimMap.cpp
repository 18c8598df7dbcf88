#include "vmm_ModelSimMap.h"

#include "ebs_Fields.h"

#include <cmath>

void vmm_LogSizeSimMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "cluster size cap = ", clusterSizeCapE );
            f( "a =                ", aE );
            f( "b =                ", bE );
            f( "t min =            ", tMinE );
            f( "t max =            ", tMaxE );
        } );
    if( !f.reading() )
        checkConsistency();
}

void vmm_LogSizeSimMap::checkConsistency() const
{
    const auto check = []( bool holdsA, const char* textA )
    {
        if( !holdsA )
            ert_raiseError( "%s:\n%s", "void vmm_LogSizeSimMap::checkConsistency() const", textA );
    };
    check( clusterSizeCapE >= 1, "clusterSizeCapE < 1" );
    check( bE >= 0, "bE < 0" );
    check( tMaxE + aE <= 1, "tMaxE + aE > 1.0" );
    check( tMinE + aE - bE * std::log10( double( clusterSizeCapE ) ) >= 0,
           "tMinE + aE - bE * log10( double( clusterSizeCapE ) ) < 0.0" );
}

double vmm_LogSizeSimMap::shift( double sizeA ) const
{
    return aE - bE * std::log10( std::max( std::min( sizeA, double( clusterSizeCapE ) ), 1.0 ) );
}

float vmm_LogSizeSimMap::lowerFactor( double shiftA ) const
{
    return tMinE > 0 ? float( 1 + shiftA / tMinE ) : 1;
}

float vmm_LogSizeSimMap::upperOffset( double shiftA ) const
{
    return tMaxE < 1 ? float( shiftA / ( 1 - double( tMaxE ) ) ) : 0;
}

double vmm_LogSizeSimMap::map( double simA, double sizeA ) const
{
    const double shift = this->shift( sizeA );
    if( simA < tMinE )
        return lowerFactor( shift ) * simA;
    if( simA <= tMaxE )
        return simA + shift;
    const double offset = upperOffset( shift );
    return offset + ( 1 - offset ) * simA;
}

double vmm_LogSizeSimMap::inverseMap( double simA, double sizeA ) const
{
    const double shift = this->shift( sizeA ), sim = simA - shift;
    if( sim < tMinE )
    {
        const double factor = lowerFactor( shift );
        return factor > 0 ? simA / factor : simA;
    }
    if( sim <= tMaxE )
        return sim;
    const double offset = upperOffset( shift );
    return offset < 1 ? ( simA - offset ) / ( 1 - offset ) : simA - offset;
}
