/*
 * Finds the scaled rotation that lays a 3D reference graph over the landmarks of a picture, and
 * stores it as the principalMat of the graph. Each listed triangle of reference nodes gives two
 * candidate poses, and Estimation rates them by how well they predict the other landmarks.
 * Depending on maximalAverageNodeDeviationE it then keeps the best pose or averages the good ones;
 * if there is none, a linear fit over all common nodes takes over. The reference must be in place
 * before inProcess() runs.
 */
#include "epi_PoseEst.h"

#include "ebs_Fields.h"

#include <cfloat>
#include <cmath>

void epi_PoseEst::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 202, "epi_PoseEst version =            " );
    f( "in graph id =                    ", inGraphIdE );
    f( "out graph id =                   ", outGraphIdE );
    f( "select group mask =              ", selectGroupMaskE );
    f( "evaluation group mask =          ", evaluationGroupMaskE );
    f( "pose estimation mode =           ", poseEstimationModeE );
    if( version > 200 )
        f( "reference graph ", referenceGraphE );
    else
    {
        // Up to version 200 the data holds just a pointer after these words, so it is read
        // directly.
        f.word( "reference graph" );
        referenceGraphE.pointer().read( f.in() );
    }
    f( "triangle arr =                   ", triangleArrE );
    // Older data still has this value between its neighbours. It must be read to reach the next
    // field, though nothing uses it.
    if( version < 202 )
    {
        float dropped = 0;
        f( "trafo threshold =", dropped );
    }
    f( "maximal average node deviation = ", maximalAverageNodeDeviationE );
    endFields( f, record() );
}

void epi_PoseEst::collectivate()
{
    // Asked before resolving, so that the error can name the file.
    const ebs_ObjectFRPtr& pointer = referenceGraphE.pointer();
    if( !pointer.isAccessible() )
        ert_raiseError( "void epi_PoseEst::collectivate(): file '%s' not accessible", pointer.fileName().text() );
    referenceGraphE.pointer().resolve();
}

void epi_PoseEst::free()
{
    // trianglesE is computed from the other two and has to go with them.
    referenceGraphE = ebs_ObjectFRef();
    triangleArrE.free();
    trianglesE.clear();
}

const egp_SpatialGraph& epi_PoseEst::reference() const
{
    const auto* const graph = ebs_as<egp_SpatialGraph>( referenceGraphE.get() );
    if( !graph )
        ert_raiseError( "void epi_PoseEst::inProcess() const: no reference graph" );
    return *graph;
}

const std::vector<epi_PoseEst::Triangle>& epi_PoseEst::triangles() const
{
    // The cached list counts as complete when its length matches, so a change that keeps the
    // number of triangles needs trianglesE cleared. With no triangles, 0 equals 0 and the empty
    // list is returned.
    if( trianglesE->size() == size_t( triangleArrE.size() ) )
        return *trianglesE;
    const egp_SpatialGraph& graph = reference();
    // Filled apart from the cache, so that an error halfway through leaves no partial list behind.
    std::vector<Triangle> triangles;
    for( const ets_Int3DVec& nodes : triangleArrE )
    {
        for( const int32 index : { nodes.x, nodes.y, nodes.z } )
            if( index < 0 || index >= graph.nodeCount() )
                ert_raiseError( "void epi_PoseEst::inProcess() const: the reference graph has no node %i", index );
        const ets_Float3DVec corner = graph.node( nodes.x ).position;
        const ets_Float3DVec side1 = ets_float3DVecDiff( graph.node( nodes.y ).position, corner );
        const ets_Float3DVec side2 = ets_float3DVecDiff( graph.node( nodes.z ).position, corner );
        const ets_Float3DVec axis1 = side1.normalized();
        // Scales a copy, because axis1 itself must keep length 1 for the frame.
        const ets_Float3DVec along = ets_Float3DVec( axis1 ) *= ets_float3DVecDot( axis1, side2 );
        const ets_Float3DVec axis2 = ets_float3DVecDiff( side2, along ).normalized();
        const ets_Float3DVec axis3 = ets_float3DVecCross( axis1, axis2 );
        // With the axes as rows, the frame turns offsets from the corner into triangle
        // coordinates, where both sides have depth 0. Sides (2, 0, 0) and (1, 3, 0) give a = (2,
        // 0) and b = (1, 3). The nodes must not lie on one line, or inPlane has no inverse.
        const ets_Float3DMat frame( axis1.x, axis1.y, axis1.z, axis2.x, axis2.y, axis2.z, axis3.x, axis3.y, axis3.z );
        const ets_Float3DVec a = frame.apply( side1 ), b = frame.apply( side2 );
        triangles.push_back( { nodes, ets_Float2DMat( a.x, b.x, a.y, b.y ), frame } );
    }
    *trianglesE = triangles;
    return *trianglesE;
}

// The three angles of a rotation, and the rotation that they make.
static ets_Double3DVec anglesOf( const ets_Float3DMat& matA )
{
    const auto& m = matA.at;
    // At y = pi / 2, x and z turn about the same axis and only their combination is fixed. So x
    // becomes 0 and z takes the whole turn.
    if( std::abs( m[2][1] ) < 1e-20f && std::abs( m[2][2] ) < 1e-20f )
        return { 0, M_PI / 2, std::atan2( double( m[0][1] ), double( m[1][1] ) ) };
    return { std::atan2( double( m[1][0] ), double( m[0][0] ) ),
             std::atan2( -double( m[2][0] ), std::hypot( double( m[1][0] ), double( m[0][0] ) ) ),
             std::atan2( double( m[2][1] ), double( m[2][2] ) ) };
}
static ets_Float3DMat rotationOf( const ets_Double3DVec& anglesA )
{
    // Multiplies turns about the z axis by anglesA.x, the y axis by anglesA.y and the x axis by
    // anglesA.z, in this order. anglesOf() takes a matrix apart in the same order, so the two must
    // change together.
    const double ca = std::cos( anglesA.x ), sa = std::sin( anglesA.x );
    const double cb = std::cos( anglesA.y ), sb = std::sin( anglesA.y );
    const double cc = std::cos( anglesA.z ), sc = std::sin( anglesA.z );
    return ets_Float3DMat( float( ca * cb ), float( ca * sb * sc - sa * cc ), float( sa * sc + ca * sb * cc ),
                           float( sa * cb ), float( ca * cc + sa * sb * sc ), float( sa * sb * cc - ca * sc ),
                           float( -sb ), float( cb * sc ), float( cb * cc ) );
}

// One picture compared with the reference.
class epi_PoseEst::Estimation
{
public:
    Estimation( const epi_PoseEst& moduleA, const egp_SpatialGraph& graphA )
        : moduleE( moduleA ), referenceE( moduleA.reference() ), graphE( graphA )
    {
        // Nodes are matched by id, as the same landmark may have another index in the picture.
        for( int32 i = 0; i < referenceE.nodeCount(); ++i )
            nodeMapE.push_back( graphA.nodeIndex( referenceE.node( i ).id ) );
    }

    // The sums are not reset, so an Estimation serves for one call. Without a usable pose poseA
    // becomes the identity and the result is false.
    bool estimate( ets_Float3DMat& poseA )
    {
        for( const Triangle& triangle : moduleE.triangles() )
            if( isUsable( triangle.nodes ) )
                tryPoses( triangle );
        if( weightSumE > 0 )
        {
            const double factor = 1 / weightSumE;
            bestE = rotationOf( { angleSumE.x * factor, angleSumE.y * factor, angleSumE.z * factor } );
            bestE *= float( scaleSumE * factor );
            isFoundE = true;
        }
        poseA = isFoundE ? bestE : ets_Float3DMat::identity();
        return isFoundE;
    }

    ets_Float3DMat linearFit() const
    {
        // Takes all nodes found in both graphs, whatever their group, unlike the rating of poses.
        ets_Float3DVecArr srcArr, dstArr;
        for( int32 i = 0; i < referenceE.nodeCount(); ++i )
            if( nodeMapE[i] >= 0 )
            {
                srcArr.append( referenceE.node( i ).position );
                dstArr.append( seen( i ) );
            }
        return egp_SpatialGraph::rotationFit( srcArr, dstArr, true );
    }

private:
    // Takes an index of the reference; the caller must have checked that nodeMapE holds no -1 for
    // it.
    ets_Float2DVec seen( int32 indexA ) const { return ets_xy( graphE.node( nodeMapE[indexA] ).position ); }

    bool isUsable( const ets_Int3DVec& nodesA ) const
    {
        for( const int32 index : { nodesA.x, nodesA.y, nodesA.z } )
            if( nodeMapE[index] < 0 || !graphE.node( nodeMapE[index] ).isIn( moduleE.selectGroupMaskE ) )
                return false;
        return true;
    }

    // The scaled rotation whose upper left part is that map; turned the other way in depth it looks the same.
    static Pose rotationWith( const ets_Float2DMat& mapA )
    {
        const float a = mapA.xx, b = mapA.xy, c = mapA.yx, d = mapA.yy;
        const float product = a * b + c * d;
        const float difference = b * b + d * d - a * a - c * c;
        // The first two columns must be perpendicular and equally long, which fixes their depths:
        // z0 * z1 = -product and z0 * z0 - z1 * z1 = difference. For a = 0.5, d = 1 and b = c = 0,
        // difference is 0.75, so z0 is 0.866, z1 is 0 and the scale is 1: a turn by 60 degrees.
        const float sqr = ( std::sqrt( 4 * product * product + difference * difference ) + difference ) / 2;
        const float z0 = sqr > 0 ? std::sqrt( sqr ) : 0;
        // Here z1 cannot be had by dividing by z0. It follows from difference alone: a = 1 and d =
        // 0.5 give -0.75, so z1 is 0.866.
        const bool isFlat = std::abs( z0 ) < 1e-20f;
        const float z1 = !isFlat ? -product / z0 : difference <= 0 ? std::sqrt( -difference ) : 0;
        const float scale = std::sqrt( a * a + c * c + z0 * z0 );
        return { { a, b, ( z1 * c - z0 * d ) / scale, c, d, ( z0 * b - z1 * a ) / scale, z0, z1, mapA.det() / scale },
                 scale };
    }

    void tryPoses( const Triangle& triangleA )
    {
        const ets_Float2DVec corner = seen( triangleA.nodes.x );
        const ets_Float2DVec side1 = ets_float2DVecDiff( seen( triangleA.nodes.y ), corner );
        const ets_Float2DVec side2 = ets_float2DVecDiff( seen( triangleA.nodes.z ), corner );
        const ets_Float2DMat sides( side1.x, side2.x, side1.y, side2.y );
        // Undoing inPlane and applying the seen sides maps triangle coordinates to the picture.
        // The inverse is made on a copy, since the cached triangle serves later pictures too.
        Pose pose = rotationWith( ets_float2DMatProduct( sides, ets_Float2DMat( triangleA.inPlane ).invert() ) );
        for( const bool isMirrored : { false, true } )
        {
            // Changes pose itself, so the mirrored turn has to come second.
            if( isMirrored )
                for( const auto& [row, column] : { std::pair( 0, 2 ), { 1, 2 }, { 2, 0 }, { 2, 1 } } )
                    pose.mat.at[row][column] *= -1;
            rate( { ets_float3DMatProduct( pose.mat, triangleA.frame ), pose.scale }, triangleA.nodes.x );
        }
    }

    // How far the landmarks lie from where the pose puts them, on average.
    float deviation( const ets_Float3DMat& matA, int32 cornerA ) const
    {
        const ets_Float2DVec corner = seen( cornerA );
        double sum = 0;
        int32 count = 0;
        for( int32 i = 0; i < referenceE.nodeCount(); ++i )
        {
            const int32 node = nodeMapE[i];
            if( node < 0 || !graphE.node( node ).isIn( moduleE.selectGroupMaskE ) ||
                !graphE.node( node ).isIn( moduleE.evaluationGroupMaskE ) )
                continue;
            const ets_Float3DVec offset =
                ets_float3DVecDiff( referenceE.node( i ).position, referenceE.node( cornerA ).position );
            const ets_Float2DVec predicted = ets_float2DVecSum( ets_xy( matA.apply( offset ) ), corner );
            sum += ets_float2DVecDiff( seen( i ), predicted ).sqrNorm();
            ++count;
        }
        // The root of the mean square: distances of 3 and 4 give 3.54. With nothing to compare,
        // FLT_MAX keeps the pose from becoming the best.
        return count ? float( std::sqrt( sum / count ) ) : FLT_MAX;
    }

    void rate( const Pose& poseA, int32 cornerA )
    {
        const float thisDeviation = deviation( poseA.mat, cornerA );
        const float largest = moduleE.maximalAverageNodeDeviationE;
        // Without a positive limit the single best pose wins. On a tie the earlier one stays, so
        // the unmirrored one of a pair.
        if( largest <= 0 && thisDeviation < bestDeviationE )
        {
            bestE = poseA.mat;
            bestDeviationE = thisDeviation;
            isFoundE = true;
        }
        if( largest > 0 && thisDeviation <= largest )
        {
            ets_Float3DMat rotation = poseA.mat;
            // Takes the scale out, as it is averaged separately and anglesOf() needs a pure
            // rotation.
            rotation.normalizeColumns();
            const ets_Double3DVec angles = anglesOf( rotation );
            if( weightSumE == 0 )
                firstAnglesE = angles;
            // With a first angle of 3.1, an angle of -3.1 becomes 3.183, and their mean is about
            // 3.14 instead of 0.
            const auto beside = []( double firstA, double angleA ) // or angles around half a turn would cancel out
            { return firstA + std::remainder( angleA - firstA, 2 * M_PI ); };
            // With a limit of 3, deviations of 1 and 2 weigh 4 and 1. A deviation equal to the
            // limit weighs 0, so such poses alone leave weightSumE at 0 and count as none found.
            const double weight = ( largest - thisDeviation ) * ( largest - thisDeviation );
            angleSumE += { weight * beside( firstAnglesE.x, angles.x ), weight * beside( firstAnglesE.y, angles.y ),
                           weight * beside( firstAnglesE.z, angles.z ) };
            scaleSumE += weight * poseA.scale;
            weightSumE += weight;
        }
    }

    // Held by reference, so these must outlive the Estimation; inProcess() keeps it local.
    const epi_PoseEst& moduleE;
    const egp_SpatialGraph& referenceE;
    const egp_SpatialGraph& graphE;
    std::vector<int32> nodeMapE; // for each node of the reference, the one in the picture; -1 when there is none

    ets_Float3DMat bestE;
    float bestDeviationE = FLT_MAX;
    bool isFoundE = false;
    ets_Double3DVec firstAnglesE;
    ets_Double3DVec angleSumE; // with the weights of the poses
    double scaleSumE = 0;
    double weightSumE = 0;
};

egp_SpatialGraph& epi_PoseEst::resultGraph() const
{
    // The graph is changed in place when both ids agree. Otherwise the input stays as it is and a
    // copy is made, for which epi_MAIN_SPATIAL_GRAPH is the only target allowed.
    if( outGraphIdE == inGraphIdE )
        return dcr().change<egp_SpatialGraph>( inGraphIdE );
    const auto& graph = dcr().record<egp_SpatialGraph>( inGraphIdE );
    if( outGraphIdE != epi_MAIN_SPATIAL_GRAPH )
        ert_raiseError( "void epi_PoseEst::inProcess() const: cannot write result to graph object of type '%s'",
                        ebs_names( outGraphIdE ).name( outGraphIdE ) );
    return dcr().create<egp_SpatialGraph>( outGraphIdE ) = graph;
}

void epi_PoseEst::inProcess() const
{
    egp_SpatialGraph& graph = resultGraph();
    Estimation estimation( *this, graph );
    // On failure estimate() has already written the identity into principalMat, and the linear fit
    // replaces it.
    if( !estimation.estimate( graph.principalMat ) )
        graph.principalMat = estimation.linearFit();
    if( !graphics() )
        return;
    graph.paintAxes( 0, 0, *graphics() );
    graphics()->refresh();
}
