#include "vlf_WayPoint.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"

void vlf_WayPoint::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "pos =        ", pos );
            f( "activity =   ", activity );
            f( "stage =      ", stage );
            f( "status =     ", status );
            f( "confidence = ", confidence );
            f( "l scale =    ", lScale );
            f( "roll =       ", roll );
            f( "tilt =       ", tilt );
            f( "pan =        ", pan );
        } );
}

void vlf_WayPoint::reset( const ets_Float2DVec& posA )
{
    if( objectStack->size() )
        ert_raiseError( "%s:\nattempting to reset while objects are on stack",
                        "void vlf_WayPoint::reset( const ets_Float2DVec& posA )" );
    pos = posA;
    activity = confidence = 0;
    stage = status = 0;
}

void vlf_TwoPointPoseEstimator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "graph 1 =              ", graph1E );
    f( "graph 2 =              ", graph2E );
    f( "id 1 =                 ", id1E );
    f( "id 2 =                 ", id2E );
    f( "spheric z correction = ", sphericZCorrectionE );
}

// A node of a model, and where the model lies in the picture.
struct Point
{
    Point( const ebs_ObjectRef& modelA, int32 idA, int32 numberA, const egp_SpatialGraph& graphA )
    {
        const char* const signature = "void vlf_TwoPointPoseEstimator::process( const egp_SpatialGraph& graphA, "
                                      "ets_Float3DMat& outPoseMatA ) const";
        const auto* const model = modelA.as<egp_SpatialGraph>();
        if( !model )
            ert_raiseError( "%s:\nmissing or incorrect graph %i", signature, numberA );
        const int32 index = model->nodeIndex( idA );
        if( index < 0 )
            ert_raiseError( "%s:\ngraph %i has no node with id %i", signature, numberA, idA );
        inModel = model->node( index ).position;
        alt = egp_rigidAlt( *model, graphA );
    }
    ets_Float3DVec inModel;
    ets_Float3DAlt alt;
};

void vlf_TwoPointPoseEstimator::process( const egp_SpatialGraph& graphA, ets_Float3DMat& outPoseMatA ) const
{
    const Point from( graph1E, id1E, 1, graphA ), to( graph2E, id2E, 2, graphA );
    ets_Float3DVec direction = ets_float3DVecDiff( to.alt.apply( to.inModel ), from.alt.apply( from.inModel ) );
    if( sphericZCorrectionE )
    {
        const float( &row )[3] = from.alt.mat.at[0];
        const double scale = ets_Float3DVec( row[0], row[1], row[2] ).norm();
        const double length = scale * ets_float3DVecDiff( to.inModel, from.inModel ).norm();
        direction.z = float( std::sqrt( std::max( length * length - ets_xy( direction ).sqrNorm(), 0.0 ) ) );
    }
    direction.normalize();
    const ets_Float3DVec d = direction;
    outPoseMatA = { d.z, 0, -d.x, 0, d.z, -d.y, d.x, d.y, d.z };
}
