#include "vtp_Mesh.h"

#include "ebs_Fields.h"

#include <limits>

void vtp_Mesh::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "pos arr =       ", positions );
            f( "id arr =        ", ids );
            f( "sym map =       ", symmetry );
            f( "triag arr =     ", triangles );
            f( "principal alt = ", principalAlt );
        } );
    if( !f.reading() )
        return;
    const int32 size = positions.size();
    f.check( ids.size() == size && symmetry.size() == size, "a vertex has a position, an id and a partner or -1" );
    for( const int32 partner : symmetry )
        f.check( partner >= -1 && partner < size, "a vertex has no such partner" );
    for( const ets_Int3DVec& corners : triangles )
        for( const int32 corner : { corners.x, corners.y, corners.z } )
            f.check( corner >= 0 && corner < size, "a triangle has no such corner" );
}

void vtp_Mesh::free()
{
    positions.clear();
    ids.clear();
    symmetry.clear();
    triangles.clear();
}

static bool has( const ets_Int3DVec& triangleA, int32 indexA )
{
    return triangleA.x == indexA || triangleA.y == indexA || triangleA.z == indexA;
}
static bool has( const ets_Int3DVec& triangleA, int32 index1A, int32 index2A )
{
    return has( triangleA, index1A ) && has( triangleA, index2A );
}
static void replace( ets_Int3DVec& triangleA, int32 oldA, int32 newA )
{
    for( int32* const corner : { &triangleA.x, &triangleA.y, &triangleA.z } )
        if( *corner == oldA )
            *corner = newA;
}

int32 vtp_Mesh::addVertex( const ets_Float3DVec& positionA, int32 idA )
{
    positions.append( positionA );
    ids.append( idA );
    symmetry.append( -1 );
    return positions.size() - 1;
}

void vtp_Mesh::splitEdge( const ets_Int2DVec& edgeA, const ets_Float3DVec& positionA, int32 idA )
{
    const int32 vertex = addVertex( positionA, idA );
    const int32 count = triangles.size();
    for( int32 i = 0; i < count; ++i )
    {
        if( !has( triangles[i], edgeA.x, edgeA.y ) )
            continue;
        ets_Int3DVec other = triangles[i];
        replace( triangles[i], edgeA.x, vertex );
        replace( other, edgeA.y, vertex );
        triangles.append( other );
    }
}

void vtp_Mesh::splitTriangle( int32 indexA, const ets_Float3DVec& positionA, int32 idA )
{
    const int32 vertex = addVertex( positionA, idA );
    const ets_Int3DVec corners = triangles[indexA];
    triangles[indexA].x = vertex;
    triangles.append( { corners.x, vertex, corners.z } );
    triangles.append( { corners.x, corners.y, vertex } );
}

bool vtp_Mesh::removeVertex( int32 indexA )
{
    const int32 last = positions.size() - 1;
    if( indexA < 0 || indexA > last )
        return false;
    for( int32 i = 0; i < triangles.size(); )
    {
        if( !has( triangles[i], indexA ) )
        {
            ++i;
            continue;
        }
        triangles[i] = triangles[triangles.size() - 1];
        triangles.size( triangles.size() - 1, true );
    }
    symmetry.replace( indexA, -1 );
    symmetry.replace( last, indexA );
    for( ets_Int3DVec& corners : triangles )
        replace( corners, last, indexA );

    positions[indexA] = positions[last];
    ids[indexA] = ids[last];
    symmetry[indexA] = symmetry[last];
    positions.size( last, true );
    ids.size( last, true );
    symmetry.size( last, true );
    return true;
}

bool vtp_Mesh::extend( const ets_Float2DVec& p1A, const ets_Float2DVec& p2A, int32 idA )
{
    const int32 first = triangleAt( p1A ), second = triangleAt( p2A );
    if( first < 0 )
        return false;
    const ets_Int3DVec corners = triangles[first];
    return second < 0 ? addTip( corners, p1A, p2A, idA ) : bridge( corners, triangles[second] );
}

// No second triangle has that edge.
bool vtp_Mesh::isBorder( int32 index1A, int32 index2A ) const
{
    return std::count_if( triangles.begin(), triangles.end(),
                          [=]( const ets_Int3DVec& triangleA ) { return has( triangleA, index1A, index2A ); } ) < 2;
}

// Closes the gap between two triangles that meet in one corner.
bool vtp_Mesh::bridge( const ets_Int3DVec& t1A, const ets_Int3DVec& t2A )
{
    int32 tip = -1, common = 0;
    for( const int32 corner : { t1A.x, t1A.y, t1A.z } )
        if( has( t2A, corner ) )
        {
            tip = corner;
            ++common;
        }
    if( common != 1 )
        return false;
    const auto borderCorner = [&]( const ets_Int3DVec& triangleA )
    {
        int32 found = -1;
        for( const int32 corner : { triangleA.x, triangleA.y, triangleA.z } )
            if( corner != tip && isBorder( corner, tip ) )
                found = corner;
        return found;
    };
    ets_Int3DVec triangle( tip, borderCorner( t1A ), borderCorner( t2A ) );
    if( triangle.y < 0 || triangle.z < 0 )
        return false;
    if( !commonSurface( t1A, triangle ) )
        std::swap( triangle.y, triangle.z );
    if( !commonSurface( t2A, triangle ) )
        return false;
    triangles.append( triangle );
    return true;
}

// Puts a triangle onto the border that the way from p1 to p2 crosses, with its tip at p2 in the plane of the present
// one.
bool vtp_Mesh::addTip( const ets_Int3DVec& triangleA, const ets_Float2DVec& p1A, const ets_Float2DVec& p2A, int32 idA )
{
    const ets_Float2DVec way = ets_float2DVecDiff( p2A, p1A ), across( way.y, -way.x );
    const int32 corners[] = { triangleA.x, triangleA.y, triangleA.z, triangleA.x };
    for( int32 i = 0; i < 3; ++i )
    {
        const int32 begin = corners[i], end = corners[i + 1];
        const ets_Float2DVec beginPoint = ets_xy( positions[begin] ), endPoint = ets_xy( positions[end] );
        const float crossing = ets_float2DVecDot( ets_float2DVecDiff( p1A, beginPoint ), across );
        const float length = ets_float2DVecDot( ets_float2DVecDiff( endPoint, beginPoint ), across );
        if( !( length < crossing && crossing < 0 ) || !isBorder( begin, end ) )
            continue;
        ets_Triangle3D plane;
        plane.set( triangleA, positions );
        const ets_Float3DVec n = normal( plane );
        const float z = plane.p1.z - ( ( p2A.x - plane.p1.x ) * n.x + ( p2A.y - plane.p1.y ) * n.y ) / n.z;
        const int32 tip = addVertex( { p2A.x, p2A.y, z }, idA );
        const ets_Int3DVec tips[] = { { end, begin, tip }, { tip, end, begin }, { begin, tip, end } };
        triangles.append( tips[i] ); // with the tip where the present one has its corner across the border
        return true;
    }
    return false;
}

ets_Triangle3D vtp_Mesh::triangle( int32 indexA ) const
{
    ets_Triangle3D triangle;
    triangle.set( triangles[indexA], positions );
    return triangle;
}

ets_Float3DVec vtp_Mesh::normal( const ets_Triangle3D& triangleA )
{
    return ets_float3DVecCross( ets_float3DVecDiff( triangleA.p2, triangleA.p1 ),
                                ets_float3DVecDiff( triangleA.p3, triangleA.p1 ) );
}

int32 vtp_Mesh::triangleAt( const ets_Float2DVec& pointA ) const
{
    for( int32 i = 0; i < triangles.size(); ++i )
    {
        const ets_Triangle3D candidate = triangle( i );
        if( normal( candidate ).z > 0 && candidate.inside( pointA ) )
            return i;
    }
    return -1;
}

bool vtp_Mesh::mirrorTriangle( int32 indexA, ets_Int3DVec& triangleA ) const
{
    const ets_Int3DVec& corners = triangles[indexA];
    const ets_Int3DVec partners( symmetry[corners.x], symmetry[corners.y], symmetry[corners.z] );
    if( has( partners, -1 ) )
        return false;
    triangleA = partners;
    return true;
}

bool vtp_Mesh::commonSurface( const ets_Int3DVec& t1A, const ets_Int3DVec& t2A )
{
    const int32 corners1[] = { t1A.x, t1A.y, t1A.z, t1A.x }, corners2[] = { t2A.x, t2A.y, t2A.z, t2A.x };
    bool isCommon = false;
    for( int32 i = 0; i < 3; ++i )
        for( int32 j = 0; j < 3; ++j )
        {
            if( corners1[i] == corners2[j] && corners1[i + 1] == corners2[j + 1] )
                return false;
            isCommon |= corners1[i] == corners2[j + 1] && corners1[i + 1] == corners2[j];
        }
    if( !isCommon )
        ert_raiseError( "%s:\ntriangles (%i,%i,%i) and (%i,%i,%i) have no common edge",
                        "bool vtp_Mesh::commonSurface( const ets_Int3DVec& t1A, const ets_Int3DVec& t2A )", t1A.x,
                        t1A.y, t1A.z, t2A.x, t2A.y, t2A.z );
    return true;
}

float vtp_Mesh::distance( int32 id1A, int32 id2A ) const
{
    const char* const signature = "float vtp_Mesh::distance( int32 id1A, int32 id2A ) const";
    const int32 index1 = ids.index( id1A ), index2 = ids.index( id2A );
    if( index1 == ids.size() )
        ert_raiseError( "%s:\nid1 (%i) not in mesh", signature, id1A );
    if( index2 == ids.size() )
        ert_raiseError( "%s:\nid2 (%i) not in mesh", signature, id2A );
    return float( ets_float3DVecDiff( positions[index1], positions[index2] ).norm() );
}

ets_FloatRect vtp_Mesh::boundingRect() const
{
    constexpr float most = std::numeric_limits<float>::max();
    ets_FloatRect rect( most, most, -most, -most );
    for( const ets_Float3DVec& position : positions )
        rect = { std::min( rect.vecMin.x, position.x ), std::min( rect.vecMin.y, position.y ),
                 std::max( rect.vecMax.x, position.x ), std::max( rect.vecMax.y, position.y ) };
    return rect;
}

ets_Float3DVec vtp_Mesh::centroid() const
{
    ets_Double3DVec sum;
    for( const ets_Float3DVec& position : positions )
        sum += ets_Double3DVec( position );
    return ets_Float3DVec( sum *= 1.0 / std::max( positions.size(), 1 ) );
}

void vtp_Mesh::translate( const ets_Float3DVec& vecA )
{
    transform( { vecA, ets_Float3DMat::identity() } );
}

// Moves the vertices by a map, and the mesh as a whole by its affine part.
static void move( vtp_Mesh& meshA, const ets_VectorMap3D& mapA, const ets_Float3DAlt& altA )
{
    for( ets_Float3DVec& position : meshA.positions )
        position = mapA.apply( position );
    meshA.principalAlt = meshA.principalAlt.then( altA );
}

void vtp_Mesh::transform( const ets_Float3DAlt& altA )
{
    move( *this, altA, altA );
}
void vtp_Mesh::transform( const ege_RBFMap3D& mapA )
{
    move( *this, mapA, mapA.alt() );
}

void vtp_Mesh::transform( const ets_Float3DMat& matA, const ets_Float3DVec& centerA )
{
    transform( { ets_float3DVecDiff( centerA, matA.apply( centerA ) ), matA } );
}

void vtp_Mesh::transform( float factorA, const ets_Float3DVec& centerA )
{
    transform( ets_Float3DMat::diagonal( factorA, factorA, factorA ), centerA );
}

ege_RBFMap3D vtp_Mesh::warp( const egp_SpatialGraph& graphA )
{
    ege_Cluster3D from, to;
    for( int32 i = 0; i < ids.size(); ++i )
    {
        const int32 node = ids[i] == -1 ? -1 : graphA.nodeIndex( ids[i] );
        if( node < 0 )
            continue;
        from.append( positions[i] );
        to.append( graphA.node( node ).position );
    }
    ege_RBFMap3D map;
    map.rbfType( ege_RBF_LINEAR );
    map.altType( ets_RIGID );
    map.srcCluster( from );
    map.dstCluster( to );
    transform( map );
    principalAlt = { graphA.centroid(), graphA.principalMat };
    return map;
}

egp_SpatialGraph vtp_Mesh::createGraph( bool allA ) const
{
    egp_SpatialGraph graph;
    for( int32 i = 0; i < ids.size(); ++i )
        if( allA || ids[i] >= 0 )
        {
            egp_SpatialNode& node = graph.addNode();
            node.id = ids[i];
            node.position = positions[i];
        }
    if( allA )
        for( const ets_Int3DVec& corners : triangles )
        {
            graph.addEdge( corners.x, corners.y );
            graph.addEdge( corners.y, corners.z );
            graph.addEdge( corners.z, corners.x );
        }
    graph.principalMat = principalAlt.mat;
    return graph;
}
