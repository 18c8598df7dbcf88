#include "vfs_VectorMap.h"

#include "ebs_Fields.h"

#include <cmath>
#include <numeric>

void vfs_IdentityMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

void vfs_TransVecMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "vec = ", vecE );
}

void vfs_TransVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    outVecA = inVecA;
    outVecA += vecE;
}

void vfs_SubVecMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "offset = ", offsetE );
    f( "size =   ", sizeE );
    f.check( offsetE >= 0 && sizeE >= -1, "a range begins and ends within the vector" );
}

void vfs_SubVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    const int32 size = sizeE == -1 ? std::max( inVecA.size() - offsetE, 0 ) : sizeE;
    if( int64( offsetE ) + size > inVecA.size() )
        ert_raiseError( "%s:\ninput vector too small",
                        "ets_VectorMap& vfs_SubVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) "
                        "const" );
    outVecA = inVecA.subVec( size, offsetE );
}

void vfs_PolarMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "to polar = ", toPolarE );
}

// Each angle is that between the vector without the coordinates before it and the plane across its own axis.
static void toPolar( ets_FloatVec& vecA )
{
    const double sqrNorm = std::inner_product( vecA.begin(), vecA.end(), vecA.begin(), 0.0, std::plus<double>(),
                                               std::multiplies<double>() );
    if( sqrNorm == 0 )
        return;
    double rest = 1; // what the coordinates so far leave of the squared length, as its inverse
    for( float& element : vecA )
    {
        const double share = std::min( rest * element * element / sqrNorm, 1.0 );
        rest = share < 1 ? rest / ( 1 - share ) : 0;
        element = float( std::copysign( std::asin( std::sqrt( share ) ), element ) );
    }
    const int32 last = vecA.size() - 1;
    if( last > 0 && vecA[last] < 0 )
        vecA[last - 1] = float( ( vecA[last - 1] >= 0 ? M_PI : -M_PI ) - vecA[last - 1] );
    vecA[last] = float( std::sqrt( sqrNorm ) );
}

static void fromPolar( ets_FloatVec& vecA )
{
    const int32 last = vecA.size() - 1;
    double rest = last < 0 ? 0 : vecA[last];
    for( int32 i = 0; i < last; ++i )
    {
        const double angle = vecA[i];
        vecA[i] = float( rest * std::sin( angle ) );
        rest *= std::cos( angle );
    }
    if( last >= 0 )
        vecA[last] = float( rest );
}

void vfs_PolarMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    outVecA = inVecA;
    if( toPolarE )
        toPolar( outVecA );
    else
        fromPolar( outVecA );
}
