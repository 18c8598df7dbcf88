#pragma once

#include "egp_testing.h"
#include "eim_ByteImage.h"
#include "vde_Pose.h"
#include "vtp_Detection.h"
#include "vtp_Model.h"
#include "vtp_Renderer.h"
#include "vtp_RenderImageTrafo.h"
#include "vtp_Topology.h"
#include "vtp_TopologyFit.h"

// What tests of face models share: a mean head, pictures of it, and what draws it from the front.
namespace vtp_testing
{

// Seen from the front, with z away from the viewer. The unit is half the distance between the eyes.
inline const egp_SpatialGraph& head()
{
    static const egp_SpatialGraph head = egp_testing::graphOf( { { 0, { -1.00067f, -0.970429f, -0.198377f } },
                                                                 { 1, { 0.999333f, -0.970429f, -0.198377f } },
                                                                 { 2, { -1.65568f, -1.43245f, -0.0306264f } },
                                                                 { 3, { -0.516522f, -1.42349f, -0.622477f } },
                                                                 { 4, { 0.515188f, -1.42349f, -0.622477f } },
                                                                 { 5, { 1.65435f, -1.43245f, -0.0306264f } },
                                                                 { 6, { -0.000666837f, -1.04039f, -0.647401f } },
                                                                 { 9, { -0.000666778f, 0.180059f, -1.26071f } },
                                                                 { 10, { -0.000666751f, 0.97295f, -0.755966f } },
                                                                 { 11, { -0.000666725f, 1.53323f, -0.605566f } },
                                                                 { 12, { -0.774968f, 1.21427f, -0.201544f } },
                                                                 { 13, { 0.773635f, 1.21427f, -0.201545f } },
                                                                 { 45, { -0.000666738f, 1.21124f, -0.582319f } },
                                                                 { 240, { -2.23489f, 0.0892051f, 2.22975f } },
                                                                 { 241, { 2.23356f, 0.0892041f, 2.22975f } },
                                                                 { 304, { -1.07105f, -0.961529f, -0.227675f } },
                                                                 { 305, { 1.05323f, -0.958012f, -0.232477f } } } );
    return head;
}

// As a picture shows it, where half the distance between the eyes has that many pixels.
inline egp_SpatialGraph posed( const ets_Float3DVec& poseA, const egp_SpatialGraph& graphA = head(), float sizeA = 30 )
{
    egp_SpatialGraph posed;
    const ets_Float3DMat pose = vde_poseMat( poseA, 1 );
    posed.transform( { { 200, 150, 0 }, ets_float3DMatScale( pose, sizeA ) }, graphA );
    posed.principalMat = pose;
    return posed;
}

// Each pair may change its offset by a tenth of its distance, in all directions alike.
inline vtp_Topology topology( const egp_SpatialGraph& graphA = head() )
{
    vtp_Topology topology;
    for( int32 i = 0; i < graphA.nodeCount(); ++i )
    {
        const ets_Float3DVec& position = graphA.node( i ).position;
        topology.ids.append( graphA.node( i ).id );
        for( const float coordinate : { position.x, position.y, position.z } )
            topology.positions.append( coordinate );
        for( int32 j = 0; j < i; ++j )
        {
            const double distance = ets_float3DVecDiff( position, graphA.node( j ).position ).norm();
            const auto precision = float( 100 / ( distance * distance ) );
            for( const float element : { precision, 0.0f, 0.0f, precision, 0.0f, precision } )
                topology.precisions.append( element );
        }
    }
    return topology;
}

// Whether the circle through three points has a fourth one in it; the three go round clockwise.
inline bool isInCircle( const ets_Double2DVec& aA, const ets_Double2DVec& bA, const ets_Double2DVec& cA,
                        const ets_Double2DVec& pointA )
{
    const double ax = aA.x - pointA.x, ay = aA.y - pointA.y, bx = bA.x - pointA.x, by = bA.y - pointA.y;
    const double cx = cA.x - pointA.x, cy = cA.y - pointA.y;
    return ( ax * ax + ay * ay ) * ( bx * cy - cx * by ) - ( bx * bx + by * by ) * ( ax * cy - cx * ay ) +
               ( cx * cx + cy * cy ) * ( ax * by - bx * ay ) >
           0;
}

// Triangles between the landmarks, none of which has another landmark in its circle. A vertex has its partner where the
// mirror shows it.
inline vtp_Mesh mesh( const egp_SpatialGraph& graphA = head() )
{
    vtp_Mesh mesh;
    std::vector<ets_Double2DVec> points;
    for( int32 i = 0; i < graphA.nodeCount(); ++i )
    {
        const ets_Float3DVec& position = graphA.node( i ).position;
        mesh.positions.append( position );
        mesh.ids.append( graphA.node( i ).id );
        points.emplace_back( position.x + 0.01 * position.y, position.y ); // askew: no four lie on one circle
        const auto isCloser = [&]( const egp_NodePtr& node1A, const egp_NodePtr& node2A )
        {
            const auto distance = [&]( const egp_NodePtr& nodeA )
            {
                const ets_Float3DVec& other = static_cast<const egp_SpatialNode&>( *nodeA ).position;
                return ets_float3DVecDiff( other, { -position.x, position.y, position.z } ).norm();
            };
            return distance( node1A ) < distance( node2A );
        };
        const egp_NodePtrArr& nodes = graphA.nodePtrArr();
        mesh.symmetry.append( int32( std::min_element( nodes.begin(), nodes.end(), isCloser ) - nodes.begin() ) );
    }
    for( int32 a = 0; a < graphA.nodeCount(); ++a )
        for( int32 b = a + 1; b < graphA.nodeCount(); ++b )
            for( int32 c = a + 1; c < graphA.nodeCount(); ++c )
            {
                mesh.triangles.append( { a, b, c } );
                const bool isFront = c != b && vtp_Mesh::normal( mesh.triangle( mesh.triangles.size() - 1 ) ).z > 0;
                if( !isFront || std::any_of( points.begin(), points.end(),
                                             [&]( const ets_Double2DVec& pointA )
                                             { return isInCircle( points[a], points[b], points[c], pointA ); } ) )
                    mesh.triangles.size( mesh.triangles.size() - 1, true );
            }
    return mesh;
}

// Two triangles that cover a rectangle; its left and right sides are partners.
inline vtp_Mesh sheet( float x0A, float y0A, float x1A, float y1A, float depthA = 0 )
{
    vtp_Mesh mesh;
    mesh.positions = ebs_testing::arrOf<ets_Float3DVecArr>(
        { { x0A, y0A, depthA }, { x1A, y0A, depthA }, { x1A, y1A, depthA }, { x0A, y1A, depthA } } );
    mesh.ids = ebs_testing::arrOf<ebs_IntArr>( { 0, 1, 2, 3 } );
    mesh.symmetry = ebs_testing::arrOf<ebs_IntArr>( { 1, 0, 3, 2 } );
    mesh.triangles = ebs_testing::arrOf<ets_Int3DVecArr>( { { 0, 1, 2 }, { 0, 2, 3 } } );
    return mesh;
}

// So many squares a side, each of two triangles. positionA( x, y ) tells where the corners are.
template<class Position>
vtp_Mesh grid( int32 sideA, const Position& positionA )
{
    vtp_Mesh mesh;
    for( int32 y = 0; y <= sideA; ++y )
        for( int32 x = 0; x <= sideA; ++x )
        {
            const int32 corner = mesh.positions.size(), below = corner + sideA + 1;
            mesh.positions.append( positionA( float( x ), float( y ) ) );
            mesh.ids.append( -1 );
            mesh.symmetry.append( -1 );
            if( x == sideA || y == sideA )
                continue;
            mesh.triangles.append( { corner, corner + 1, below + 1 } );
            mesh.triangles.append( { corner, below + 1, below } );
        }
    return mesh;
}

inline vtp_TopologyFit headFit()
{
    vtp_TopologyFit fit;
    fit.topology = topology();
    return fit;
}

// The head in space that a picture shows, from landmarks without depth.
inline egp_SpatialGraph fitted( const ets_Float3DVec& poseA )
{
    egp_SpatialGraph landmarks = posed( poseA );
    landmarks.map( ets_Float2DAlt().setIdentity() );
    vtp_Detection detection;
    detection.setFromGraph( topology().ids, landmarks, 1 );
    ets_Float3DMat rigid;
    EXPECT_LT( headFit().estimate( detection, rigid, landmarks ), 1 );
    landmarks.principalMat = vde_unitPose( rigid );
    return landmarks;
}

// A painted head as a picture of 400 x 300 shows it.
inline eim_ByteImage photo( const ets_Float3DVec& poseA )
{
    eim_ByteImage paint( 400, 300 ), photo;
    for( int32 y = 0; y < 300; ++y )
        for( int32 x = 0; x < 400; ++x )
            paint.row( y )[x] = uint8( ebs_round( 128 + 60 * std::sin( x * 0.08 ) + 60 * std::sin( y * 0.1 ) ) );
    vtp_Model model;
    vtp_Mesh mesh = vtp_testing::mesh();
    mesh.warp( posed( {} ) );
    model.create( mesh, paint, false, 1 );
    model = static_cast<const ebs_Object&>( vtp_testing::mesh() );
    model.warp( posed( poseA ) );
    vtp_Renderer().render( model, photo, 400, 300 );
    return photo;
}

// Draws heads from the front, with half the distance between the eyes at 25 pixels.
inline vtp_RenderImageTrafo frontal()
{
    vtp_RenderImageTrafo trafo;
    trafo.refMesh = mesh();
    trafo.renderer = vtp_Renderer();
    trafo.targetDistance = vde_RefDistance( 0, 1, 50 );
    trafo.width = 160;
    trafo.height = 120;
    return trafo;
}

inline double meanDifference( const eim_ByteImage& image1A, const eim_ByteImage& image2A )
{
    double sum = 0;
    for( int32 i = 0; i < image1A.size(); ++i )
        sum += std::abs( image1A[i] - image2A[i] );
    return sum / image1A.size();
}

} // namespace vtp_testing
