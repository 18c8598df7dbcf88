/*
 * Brings a face into a normal position and describes it by pairs of mirrored points. normalize()
 * renders the picture in which the head keeps its pose except for the roll, and moves the
 * landmarks along with it. describe() then samples both points of each pair through the virtual
 * sample() and weights them by how much their surfaces face the camera.
 */
#include "vfv_PairFvc.h"

#include "ebs_Number.h"
#include "egp_GraphFit.h"
#include "eim_checkSide.h"
#include "eim_Warp.h"
#include "vde_Pose.h"

void vfv_PairFvc::normalize( const eim_ByteImage& imageA, const egp_SpatialGraph& headA, const vfv_CueModel& pointsA,
                             egp_SpatialGraph& landmarksA, eim_ByteImage& faceA ) const
{
    // Fits the head to the landmarks and keeps only the rotation, as angles. Setting z to 0
    // removes the roll before the matrix is built again.
    ets_Float3DVec angles = vde_poseVec( vde_unitPose( egp_rigidAlt( headA, landmarksA ).mat ), 1 );
    angles.z = 0;
    const ets_Float3DMat pose = vde_poseMat( angles, 1 );
    egp_SpatialGraph head, points = vfv_cueGraph( pointsA );
    head.rotate( pose, {}, headA );
    points.rotate( pose, {}, points );

    ets_FloatRect frame = points.boundingBox();
    frame.expand( borderE );
    const int32 width = ebs_round( frame.width() ), height = ebs_round( frame.height() );
    eim_checkSize( "vfv_PairFvc::normalize", width, height );
    // Moves the corner of the frame to the origin of the new picture. If the frame starts at x =
    // -50, the head is shifted by 50.
    head.translate( { -frame.vecMin.x, -frame.vecMin.y, 0 } );
    const ets_Float2DAlt toFace = egp_alt2D( landmarksA, head, ets_RIGID_MIRROR );
    eim_filterWarp( faceA, imageA, toFace, width, height, *warpBufferE, 3, true );
    // The landmarks take the same transformation as the pixels, so they still fit the face for the
    // caller.
    landmarksA.map( toFace );
}

void vfv_PairFvc::describe( const eim_ByteImage& faceA, const vfv_HeadFit& fitA, const vfv_CueModel& pointsA,
                            ets_FloatVec& vecA ) const
{
    ets_FloatVec vec;
    const auto append = [&]( int32 indexA, double weightA )
    {
        sample( pointsA.cueInfo( indexA ), faceA, fitA, vec );
        vecA.append( vec *= float( weightA ) );
    };
    // Points must come in pairs, each followed by its mirror image, since i + 1 is read without a
    // check. Vectors are appended to vecA, which is not emptied here.
    for( int32 i = 0; i < pointsA.size(); i += 2 )
    {
        const float depth = fitA.depth( pointsA.cueInfo( i ).surface );
        const float mirroredDepth = fitA.depth( pointsA.cueInfo( i + 1 ).surface );
        const double advantage = double( mirroredDepth - depth ) * weightExpE;
        // The smaller depth gets the larger weight, and the two add up to 1. With depths of -0.9
        // and -0.5 and an exponent of 1 the advantage is 0.4, which gives 0.6 and 0.4. An exponent
        // of 0 gives 0.5 each.
        append( i, 1 / ( 1 + std::exp( -advantage ) ) );
        append( i + 1, 1 / ( 1 + std::exp( advantage ) ) );
    }
}
