/*
 * Warps a copy of the mesh onto the landmarks, makes a model of it from the image and takes the
 * light from that.
 */
#include "vtp_LightEstimator.h"

#include "ebs_Fields.h"
#include "eim_Image.h"
#include "ets_FloatVec.h"
#include "vtp_Model.h"

void vtp_LightEstimator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "mesh =     ", mesh );
            f( "relative = ", isRelative );
            f( "ref distance = ", refDistance );
        } );
}

ets_FloatVec vtp_LightEstimator::estimate( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const
{
    const float distance = refDistance.distance( graphA );
    // Negated so that a distance that is not a number also ends here, with 0, 0, 0, 1.
    if( !( distance > 0 && distance <= 10.0f * float( imageA.width() ) && refDistance.value > 0 ) )
    {
        ets_FloatVec unknown;
        unknown.size( 4 );
        unknown.fill( 0 );
        unknown[3] = 1;
        return unknown;
    }
    vtp_Mesh face( mesh.object<vtp_Mesh>() );
    face.warp( graphA );
    vtp_Model model;
    // At least 1, also for a face smaller than the reference.
    model.create( face, imageA, false, std::max( ebs_toInt32( distance / refDistance.value ), 1 ) );
    return model.light( isRelative );
}
