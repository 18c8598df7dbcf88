#include "vde_PoseEstimator.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "eim_ByteImage.h"
#include "vde_Pose.h"

void vde_PoseEstimator::process( const egp_SpatialGraph&, ets_Float3DMat& ) const
{
    ert_raiseError( "%s:\nfunction is not implemented in %s",
                    "void vde_PoseEstimator::process( const egp_SpatialGraph& graphA, ets_Float3DMat& outPoseMatA ) "
                    "const",
                    classId().name() );
}
void vde_PoseEstimator::process( const eim_ByteImage&, const egp_SpatialGraph& graphA,
                                 ets_Float3DMat& outPoseMatA ) const
{
    process( graphA, outPoseMatA );
}
void vde_PoseEstimator::process( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                                 ets_Float3DMat& outPoseMatA ) const
{
    if( const auto* const byteImage = ebs_as<eim_ByteImage>( &imageA ) )
        process( *byteImage, graphA, outPoseMatA );
    else
        process( graphA, outPoseMatA );
}

void vde_LinearPoseEstimator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "ref graph = ", refGraph );
}

void vde_LinearPoseEstimator::process( const egp_SpatialGraph& graphA, ets_Float3DMat& outPoseMatA ) const
{
    if( !refGraph )
        ert_raiseError( "%s:\nref graph missing", "void vde_LinearPoseEstimator::process( const egp_SpatialGraph& "
                                                  "graphA, ets_Float3DMat& outPoseMatA ) const" );
    outPoseMatA = vde_unitPose( egp_rigidAlt( refGraph.object<egp_SpatialGraph>(), graphA ).mat );
}
