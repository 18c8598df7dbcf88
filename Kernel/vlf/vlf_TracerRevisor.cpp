/*
 * Warps the picture so that the face of the last graph lies in a small sample as the main tracer
 * knows it, lets the tracers correct place, size and pose there, and carries the result back by
 * the inverse warp. process() returns -1 for a lost face and otherwise a score that grows from 0
 * towards 1. Objects lent to the tracers by setSharedData() are taken back by releaseSharedData().
 */
#include "vlf_TracerRevisor.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "eim_ByteImage.h"
#include "eim_Warp.h"
#include "vde_Pose.h"
#include "vlf_Tracer.h"

void vlf_TracerRevisor::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "main tracer ref = ", mainTracerE );
            f( "post tracer ref = ", postTracerE );
            f( "min stage =       ", minStageE );
        } );
}

float vlf_TracerRevisor::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                                  egp_SpatialGraph& outGraphA ) const
{
    const auto* const image = ebs_as<eim_ByteImage>( &imageA );
    if( !image )
        ert_raiseError( "%s:imageA (%s) must be eim_ByteImage\n",
                        "float vtr_Revisor::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA, "
                        "egp_SpatialGraph& outGraphA ) const",
                        imageA.classId().name() );
    const auto& tracer = mainTracerE.object<vlf_Tracer>();

    // The sample shows the face as the reference graph is once it looks the same way.
    ets_Float3DVec angles = vde_poseVec( inGraphA.principalMat, 1 );
    // The roll is left to the fit below, which so turns the face upright in the sample. Tilt and
    // pan stay in the model, as a flat warp cannot undo them.
    angles.z = 0;
    egp_SpatialGraph reference, model;
    tracer.getRefGraph( reference );
    model.rotate( vde_poseMat( angles, 1 ), reference.centroid(), reference );
    const vlf_PatchSize size = tracer.sampleSize();
    const ets_Float2DVec middle( 0.5f * float( size.width ), 0.5f * float( size.height ) );
    ets_Float2DAlt toSample = egp_alt2D( inGraphA, model, ets_RIGID );
    toSample.vec += middle;
    eim_ByteImage sample;
    eim_filterWarp( sample, *image, toSample, size.width, size.height, 2, true );

    vlf_WayPoint found;
    found.reset( middle );
    tracer.evaluate( sample, found );
    if( found.status != 0 && ( minStageE == -1 || found.stage < minStageE ) )
        return -1;
    // Taken before the post tracer runs, so that its stages do not count against its confidence: 1
    // stage, and a confidence that it raises from 2 to 4, give a surplus of 3 and a score of 0.75.
    const auto stages = float( found.stage );
    if( postTracerE )
        postTracerE.object<vlf_Tracer>().evaluate( sample, found );

    const ets_Float3DMat pose = vde_poseMat( { found.tilt, found.pan, found.roll }, 1 );
    const auto scale = float( std::pow( 10.0, found.lScale ) );
    egp_SpatialGraph graph;
    graph.transform( { { found.pos.x, found.pos.y, 0 }, ets_float3DMatScale( pose, scale ) }, reference );
    graph.principalMat = pose;
    const ets_Float2DAlt toImage = toSample.invert();
    ets_Float3DAlt toSpace( toImage );
    // For a turn with scale s the determinant is s * s, so its root is s.
    toSpace.mat.at[2][2] = std::sqrt( toImage.mat.det() ); // depths grow with the face
    graph.transform( toSpace );
    graph.principalMat = vde_unitPose( graph.principalMat ); // with the roll that the sample had lost
    // Written last, so a lost face leaves outGraphA as it was, and both parameters may be the same
    // graph.
    outGraphA = graph;

    const double surplus = std::max( double( found.confidence ) - stages, 0.0 );
    return float( surplus / ( surplus + 1 ) );
}

void vlf_TracerRevisor::setSharedData( ebs_Object* objectA )
{
    for( const ebs_ObjectRef* const tracer : { &mainTracerE, &postTracerE } )
        if( *tracer && objectA )
            tracer->object<vlf_Tracer>().attachSharedData( *objectA );
}
void vlf_TracerRevisor::releaseSharedData( ebs_Object* objectA )
{
    for( const ebs_ObjectRef* const tracer : { &mainTracerE, &postTracerE } )
        if( *tracer && objectA )
            tracer->object<vlf_Tracer>().detachSharedData( *objectA );
}
