/*
 * Replaces noisy face landmarks by a reference shape that is moved as a whole. process() centres
 * the reference, measures the motion from it to the seen graph, passes the parameters through
 * their scalar filters and places the shape by the result; predict() does the same from the stored
 * motion. The derived classes supply motion() and alt(), which must undo each other. A reset only
 * clears isStarted, and the next process() then resets the scalar filters.
 */
#include "vtr_Filter.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "vde_Pose.h"
#include "vtr_part.h"
#include "vtr_ScalarFilter.h"

#include <algorithm>

void vtr_Filter::smooth( float confidenceA, double timeStampA, float simThrA, egp_SpatialGraph& graphA )
{
    // A graph of its own is needed: process() overwrites its output with the reference before it
    // reads its input.
    egp_SpatialGraph smoothed;
    process( confidenceA, timeStampA, graphA, smoothed );
    if( egp_matchRatio( smoothed, graphA ) > simThrA )
        graphA = smoothed;
    else
        reset();
}

void vtr_MotionFilter::motionFields( ebs_Fields& f, Parameter lastA )
{
    static const char* const tags[] = { "x filter =     ", "y filter =     ", "scale filter = ",
                                        "roll filter =  ", "pan filter =   ", "tilt filter =  " };
    f( "ref graph =    ", refGraphE );
    for( int32 i = 0; i <= lastA; ++i )
        f( tags[i], filtersE[i] );
    f( "smoothness = ", smoothnessE );
}

void vtr_MotionFilter::setSmoothness( float smoothnessA )
{
    smoothnessE = smoothnessA;
    reset();
}

void vtr_MotionFilter::setCenteredReference( egp_SpatialGraph& graphA, const char* signatureA ) const
{
    if( !refGraphE )
        ert_raiseError( "float %s::%s const:\nreference graph missing", classId().name(), signatureA );
    // With the centroid at the origin, X and Y are the place of the face's centre, and filtering
    // the roll or scale does not shift it.
    graphA = refGraphE.object<egp_SpatialGraph>();
    graphA.translate( graphA.centroid() *= -1 );
}

float vtr_MotionFilter::process( float confidenceA, double timeStampA, const egp_SpatialGraph& inGraphA,
                                 egp_SpatialGraph& outGraphA ) const
{
    setCenteredReference( outGraphA, "process( float confidenceA, double timeStampA, const egp_SpatialGraph& inGraphA, "
                                     "egp_SpatialGraph& outGraphA )" );
    State& state = *stateE;
    Motion seen = motion( outGraphA, inGraphA );
    // Compares with the filtered roll of the last image. In degrees, 170 followed by -170 gives
    // round( 340 / 360 ) = 1, so -170 becomes 190 and the filter sees a step of 20, not of -340.
    if( state.isStarted ) // angles begin anew behind half a turn, the motion does not
        seen[ROLL] += wholeTurn() * std::round( ( state.motion[ROLL] - seen[ROLL] ) / wholeTurn() );
    state.motion = seen;
    // Low confidence counts as more noise: smoothness 1 at confidence 0.5 gives 2. The test avoids
    // dividing by zero.
    const float noise = confidenceA > 0 ? smoothnessE / confidenceA : smoothnessE;
    for( int32 i = 0; i < PARAMETERS; ++i )
        if( auto* const filter = vtr_part<vtr_ScalarFilter>( filtersE[i] ) )
        {
            if( !state.isStarted )
                filter->reset();
            state.motion[i] = filter->process( timeStampA, state.motion[i], noise );
        }
    outGraphA.transform( alt( state.motion ) );
    // After a face without a place it starts afresh.
    state.isStarted = std::all_of( state.motion.begin(), state.motion.end(),
                                   []( float parameterA ) { return std::isfinite( parameterA ); } );
    state.confidence = confidenceA;
    return confidenceA;
}

float vtr_MotionFilter::predict( double timeA, egp_SpatialGraph& outGraphA ) const
{
    setCenteredReference( outGraphA, "predict( double timeA, egp_SpatialGraph& outGraphA )" );
    // Before a start the caller gets the centred reference and confidence 0.
    if( !stateE->isStarted )
        return 0;
    Motion motion = stateE->motion;
    for( int32 i = 0; i < PARAMETERS; ++i )
        if( const auto* const filter = vtr_part<vtr_ScalarFilter>( filtersE[i] ) )
            motion[i] = filter->predict( timeA );
    outGraphA.transform( alt( motion ) );
    return stateE->confidence;
}

void vtr_RigidFilter::fields( ebs_Fields& f )
{
    if( f.version( record(), 101 ) == 100 && !f.text() )
        f.version( record(), 101 ); // it stands there again
    motionFields( f, TILT );
}

vtr_MotionFilter::Motion vtr_RigidFilter::motion( const egp_SpatialGraph& fromA, const egp_SpatialGraph& toA ) const
{
    // The determinant of a turn scaled by s is s cubed, so a third of its logarithm is log s. In
    // logarithms, doubling and halving are steps of equal size.
    const ets_Float3DAlt alt = egp_alt3D( fromA, toA, ets_RIGID );
    const ets_Float3DVec pose = vde_poseVec( alt.mat, 1 );
    return { alt.vec.x, alt.vec.y, std::log( alt.mat.det() ) * 0.333f, pose.z, pose.y, pose.x };
}

ets_Float3DAlt vtr_RigidFilter::alt( const Motion& motionA ) const
{
    ets_Float3DMat mat = vde_poseMat( { motionA[TILT], motionA[PAN], motionA[ROLL] }, 1 );
    return { { motionA[X], motionA[Y], 0 }, mat *= std::exp( motionA[LOG_SCALE] ) };
}

void vtr_RigidPlanarFilter::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    motionFields( f, ROLL );
}

vtr_MotionFilter::Motion vtr_RigidPlanarFilter::motion( const egp_SpatialGraph& fromA,
                                                        const egp_SpatialGraph& toA ) const
{
    const ets_Float2DAlt alt = egp_alt2D( fromA, toA, ets_RIGID );
    // In the plane the determinant is s squared, hence the half. The angle is in radians, as
    // wholeTurn() must be.
    return { alt.vec.x, alt.vec.y, std::log( alt.mat.det() ) / 2, std::atan2( alt.mat.yx, alt.mat.xx ) };
}

ets_Float3DAlt vtr_RigidPlanarFilter::alt( const Motion& motionA ) const
{
    ets_Float3DMat mat;
    mat.setRotationZ( motionA[ROLL] );
    // The factor applies to z too, so depths grow with the face.
    return { { motionA[X], motionA[Y], 0 }, mat *= std::exp( motionA[LOG_SCALE] ) };
}
