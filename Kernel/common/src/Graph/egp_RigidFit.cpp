#include "egp_RigidFit.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"

void egp_StdRigidFit::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.optional( "limit src to xy = ", limitSrcToXYE );
    f.optional( "limit dst to xy = ", limitDstToXYE );
}

ets_Float3DAlt egp_StdRigidFit::alt( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA ) const
{
    if( !limitSrcToXYE )
        return limitDstToXYE ? egp_rigidAlt( srcA, dstA ) : egp_alt3D( srcA, dstA, ets_RIGID );
    if( !limitDstToXYE )
        ert_raiseError( "%s:\nlimitSrcToXYE && !limitDstToXYE is not implemented",
                        "ets_Float3DAlt egp_StdRigidFit::alt( const egp_SpatialGraph& srcA, const egp_SpatialGraph& "
                        "dstA ) const" );
    ets_Float3DAlt alt( egp_alt2D( srcA, dstA, ets_RIGID ) );
    alt.mat.at[2][2] = std::sqrt( std::max( alt.mat.det(), 0.0f ) ); // the depth scales as the plane does
    return alt;
}
