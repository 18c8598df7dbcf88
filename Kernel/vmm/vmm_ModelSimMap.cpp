/*
 * Maps similarities in three linear pieces that depend on the size of a model. Between tMin and
 * tMax the shift for that size is added; below, values are scaled about 0, and above, their
 * distance from 1 is scaled, so that the pieces meet at the limits. The inverse undoes the shift
 * first to find the piece.
 */
#include "vmm_ModelSimMap.h"

#include "ebs_Fields.h"

void vmm_LogSizeSimMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "cluster size cap = ", shiftE.clusterSizeCap );
            f( "a =                ", shiftE.a );
            f( "b =                ", shiftE.b );
            f( "t min =            ", shiftE.tMin );
            f( "t max =            ", shiftE.tMax );
        } );
    // Reading accepts inconsistent values; they fail when they are to be written.
    if( !f.reading() )
        checkConsistency();
}

void vmm_LogSizeSimMap::checkConsistency() const
{
    shiftE.check( "void vmm_LogSizeSimMap::checkConsistency() const" );
}

float vmm_LogSizeSimMap::lowerFactor( double shiftA ) const
{
    // Makes the pieces meet at tMin: with 0.2 and a shift of 0.1 the factor is 1.5, and 0.2
    // becomes 0.3 either way.
    return shiftE.tMin > 0 ? float( 1 + shiftA / shiftE.tMin ) : 1;
}

float vmm_LogSizeSimMap::upperOffset( double shiftA ) const
{
    // With tMax = 0.7 and a shift of 0.1 the offset is 1/3, so 0.7 becomes 1/3 + 2/3 * 0.7 = 0.8
    // and 1 stays 1. A tMax of 1 would divide by zero.
    return shiftE.tMax < 1 ? float( shiftA / ( 1 - double( shiftE.tMax ) ) ) : 0;
}

double vmm_LogSizeSimMap::map( double simA, double sizeA ) const
{
    const double shift = shiftE.of( sizeA );
    if( simA < shiftE.tMin )
        return lowerFactor( shift ) * simA;
    if( simA <= shiftE.tMax )
        return simA + shift;
    const double offset = upperOffset( shift );
    return offset + ( 1 - offset ) * simA;
}

double vmm_LogSizeSimMap::inverseMap( double simA, double sizeA ) const
{
    const double shift = shiftE.of( sizeA ), sim = simA - shift;
    if( sim < shiftE.tMin )
    {
        const double factor = lowerFactor( shift );
        // A factor of zero or less has no usable inverse, so the value is returned as it is.
        return factor > 0 ? simA / factor : simA;
    }
    if( sim <= shiftE.tMax )
        return sim;
    const double offset = upperOffset( shift );
    return offset < 1 ? ( simA - offset ) / ( 1 - offset ) : simA - offset;
}
