/*
 * Derives a pose matrix from the direction between two nodes that the given graph need not
 * contain. Each node belongs to a model graph, which is fitted rigidly to the given graph; the fit
 * then carries the node over. The unit vector from the first to the second place fills the matrix.
 */
#include "vlf_TwoPointPoseEstimator.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"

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
        // The lines below use the model and the index unchecked, so they rely on these errors to
        // leave the constructor.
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
        // The length of a matrix row is the scale of the first fit. It turns the distance within
        // the models into one in the picture.
        const double length = from.alt.mat.row( 0 ).norm() * ets_float3DVecDiff( to.inModel, from.inModel ).norm();
        // With length 10 and 6 of it in the plane, z becomes 8. If the plane part is longer than
        // the length, the maximum keeps the root real and z is 0. The result is never negative.
        direction.z = float( std::sqrt( std::max( length * length - ets_xy( direction ).sqrNorm(), 0.0 ) ) );
    }
    direction.normalize();
    const ets_Float3DVec d = direction;
    // The direction is the last row, and the other two are at right angles to it. The direction
    // (0, 0, 1) gives the identity.
    outPoseMatA = { d.z, 0, -d.x, 0, d.z, -d.y, d.x, d.y, d.z };
}
