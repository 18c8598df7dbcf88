#include "vde_ModuleParts.h"

#include "ebs_Sort.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "eim_UVByteImage.h"
#include "evc_PreCue.h"

void vde_Found::set( const vde_DetInfoArr& infosA )
{
    infos = infosA;
    order = infos.sortIndex( ebs_DESCENDING );
    if( order.size() && infos[order[0]].act < 0 )
        order.size( 1 );
    next = 0;
}

const vde_DetInfo* vde_Found::takeNext()
{
    return next < order.size() ? &infos[order[next++]] : nullptr;
}

ets_FloatRect vde_boxOf( const vde_DetInfo& infoA, int32 widthA, int32 heightA )
{
    const ets_Float3DVec& uls = infoA.uls;
    return { uls.x, uls.y, uls.x + float( widthA ) * uls.z, uls.y + float( heightA ) * uls.z };
}

ebs_FloatArr vde_poseOf( const vde_DetInfo& infoA )
{
    ebs_FloatArr pose;
    for( const float angle : { infoA.tilt, infoA.pan, infoA.roll } )
        pose.append( angle );
    return pose;
}

epi_CommonDCR vde_faceOf( const evc_PreCue& preCueA, bool allowColorA )
{
    epi_CommonDCR face;
    preCueA.getByteImage( face.create<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ) );
    if( allowColorA && preCueA.hasUVByteImage() )
        preCueA.getUVByteImage( face.create<eim_UVByteImage>( epi_MAIN_UV_IMAGE ) );
    preCueA.getGraph( face.create<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ) );
    face.setApproved( true );
    return face;
}
