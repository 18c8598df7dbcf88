/*
 * Stores how a face rectangle is derived from landmarks, and derives it: box() takes the root mean
 * square distance of the nodes from their centroid as the size, then shifts the centre by two
 * offsets in units of that size.
 */
#include "vde_BoxParam.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "vde_Pose.h"

void vde_BoxParam::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    const bool isBraced = f.reading() && f.text() && f.in().accept( "{" );
    f( "aspect ratio = ", aspectRatio );
    f( "scale =        ", scale );
    f( "offset =       ", offset );
    // Text may leave the pose offset out at any version; binary data has it from version 101 on.
    if( f.text() )
        f.optional( "pose offset =  ", poseOffset );
    else if( version > 100 )
        f( "pose offset =  ", poseOffset );
    if( isBraced )
        f.in().expect( "}" );
}

ets_FloatRect vde_BoxParam::box( const egp_SpatialGraph& graphA ) const
{
    const int32 count = graphA.nodeCount();
    if( count == 0 )
        return {};
    ets_Float3DVec center = graphA.centroid();
    float spread = 0;
    for( int32 i = 0; i < count; ++i )
        spread = float( spread + ets_float3DVecDiff( graphA.node( i ).position, center ).sqrNorm() );
    const float side = float( std::sqrt( double( spread / float( count ) ) ) * scale );

    // The side tells the size already; the matrix of a tracked face has it, too.
    const ets_Float3DVec turned = vde_unitPose( graphA.principalMat ).apply( poseOffset );
    const ets_Float2DVec shift = ets_float2DVecSum( offset, ets_xy( turned ) );
    // The aspect ratio keeps the area: side 40 with ratio 0.5 gives 20 by 80.
    return { ets_float2DVecSum( ets_xy( center ), ets_Float2DVec( shift ) *= side ), side * aspectRatio,
             side / aspectRatio };
}
