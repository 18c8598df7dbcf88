#include "vfs_ScalarMap.h"

#include "ebs_DotProduct.h"
#include "ebs_Fields.h"
#include "ebs_Number.h"

void vfs_CascadeMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "map arr = ", mapArrE );
    f( "thr arr = ", thrArrE );
    f.check( thrArrE.size() >= mapArrE.size(), "each stage needs a threshold" );
}

float vfs_CascadeMap::map( const ets_FloatVec& inVecA ) const
{
    if( mapArrE.size() == 0 )
        return 1;
    const float count = float( mapArrE.size() );
    float sum = 0;
    for( int32 i = 0; i < mapArrE.size(); ++i )
    {
        const float margin = ( mapArrE[i].object<ets_ScalarMap>().map( inVecA ) - thrArrE[i] ) * 0.5f;
        if( margin < 0 )
            return ( sum - count ) / count;
        sum += margin;
    }
    return sum / count;
}

void vfs_Hist2DScalarMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "vx =         ", vxE );
    f( "vy =         ", vyE );
    f( "tx =         ", txE );
    f( "ty =         ", tyE );
    f( "conf image = ", confImageE );
}

// Of so many places from -1 to 1, the one that is nearest to the value.
static int32 placeOf( float valueA, int32 countA )
{
    return std::clamp( ebs_round( ( 1 + valueA ) / 2 * float( countA - 1 ) ), 0, countA - 1 );
}

float vfs_Hist2DScalarMap::map( const ets_FloatVec& inVecA ) const
{
    const char* const signature = "float vfs_Hist2DScalarMap::map( const ets_FloatVec& inVecA ) const";
    if( inVecA.size() < std::max( vxE.size(), vyE.size() ) )
        ert_raiseError( "%s:\ninput vector size (%i) is below those of vx (%i) and vy (%i)", signature, inVecA.size(),
                        vxE.size(), vyE.size() );
    if( confImageE.size() == 0 )
        ert_raiseError( "%s:\nconf image is empty", signature );
    const float x = ebs_dotProduct( vxE.data(), inVecA.data(), vxE.size() ) - txE;
    const float y = ebs_dotProduct( vyE.data(), inVecA.data(), vyE.size() ) - tyE;
    const uint8 conf = confImageE.row( placeOf( y, confImageE.height() ) )[placeOf( x, confImageE.width() )];
    return float( conf ) / 256;
}

void vfs_KernelScalarMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "kernel = ", kernelE );
    f( "vec =    ", vecE );
}

float vfs_KernelScalarMap::map( const ets_FloatVec& inVecA ) const
{
    if( inVecA.size() != vecE.size() )
        ert_raiseError( "%s:\ninput vector size (%i) differs from that of vec (%i)",
                        "float vfs_KernelScalarMap::map( const ets_FloatVec& inVecA ) const", inVecA.size(),
                        vecE.size() );
    return kernelE.object<ets_ScalarRelation>().relation( inVecA, vecE );
}

void vfs_ScalarMapRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "scalar map = ", scalarMapE );
}

float vfs_ScalarMapRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    ets_FloatVec sims;
    cue1A.vec( cue2A, sims );
    return scalarMapE ? float( 0.5 + 0.5 * scalarMapE.object<ets_ScalarMap>().map( sims ) ) : sims.sum();
}
