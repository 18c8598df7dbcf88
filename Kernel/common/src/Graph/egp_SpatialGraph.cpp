#include "egp_SpatialGraph.h"

#include "ebs_Fields.h"
#include "ege_Points.h"
#include "eim_ByteImage.h"
#include "eim_FloatImage.h"

bool egp_SpatialNode::operator==( const ebs_Object& objectA ) const
{
    const auto* const node = ebs_as<egp_SpatialNode>( &objectA );
    return egp_RawNode::operator==( objectA ) && ( !node || node->position == position );
}

bool egp_SpatialNode::convert( const ebs_Object& objectA )
{
    egp_RawNode::operator=( objectA );
    return true;
}

void egp_SpatialNode::fields( ebs_Fields& f )
{
    egp_RawNode::fields( f );
    if( f.text() && f.reading() )
    {
        esm_InStream& in = f.in();
        in.expect( "position" );
        in.expect( "(" );
        in.read( position.x );
        in.expect( "," );
        in.read( position.y );
        position.z = 0;
        if( in.accept( "," ) )
            in.read( position.z );
        in.expect( ")" );
        return;
    }
    f( "position ", position );
    if( f.text() )
        return;
    bool isOldForm = false;
    f.value( isOldForm );
    if( isOldForm )
        ert_raiseError( "egp_SpatialNode::read( esm_InStream&, esm_IOType ): old file format" );
}

bool egp_SpatialGraph::convert( const ebs_Object& objectA )
{
    egp_RawGraph::operator=( objectA );
    return true;
}

bool egp_SpatialGraph::operator==( const ebs_Object& objectA ) const
{
    const auto* const graph = ebs_as<egp_SpatialGraph>( &objectA );
    if( !egp_RawGraph::operator==( objectA ) )
        return false;
    if( !graph )
        return true;
    if( graph->spatialTag != spatialTag || !( graph->principalMat == principalMat ) )
        return false;
    for( int32 i = 0; i < nodeCount(); ++i )
        if( !( graph->node( i ).position == node( i ).position ) )
            return false;
    return true;
}

void egp_SpatialGraph::free()
{
    egp_RawGraph::free();
    spatialTag.clear();
}

// "  id =    0 bf = 0X80000000 pos = ( 1, 2, 3 )"
static void nodeLine( ebs_Fields& f, egp_SpatialNode& nodeA )
{
    if( f.reading() )
    {
        f.word( "id = " );
        f.value( nodeA.id );
    }
    else
        f.out().write( ebs_String( "  id = %4i", nodeA.id ).text() );
    f.word( " bf = " );
    f.value( nodeA.groupBits );
    f.word( " pos = " );
    f.value( nodeA.position );
    f.line( "" );
}

void egp_SpatialGraph::fields( ebs_Fields& f )
{
    if( f.version( egp_SpatialGraph::record(), 101 ) < 101 )
    {
        tagLine( f, "raw tag = ", rawTag );
        tagLine( f, "spatial tag = ", spatialTag );
        f( "principal matrix = ", principalMat );
        numberedNodes( f );
        numberedEdges( f );
        return;
    }
    f.word( "raw tag = " );
    f.value( rawTag );
    f.word( " spatial tag = " );
    f.value( spatialTag );
    f.line( "" );
    f( "principal mat = ", principalMat );
    if( !f.text() )
    {
        numberedNodes( f );
        numberedEdges( f );
    }
    else if( f.reading() )
        readLists( f );
    else
        writeLists( f );
}

void egp_SpatialGraph::writeLists( ebs_Fields& f )
{
    if( nodeCount() )
        f.line( "nodes: " );
    for( int32 i = 0; i < nodeCount(); ++i )
        nodeLine( f, node( i ) );
    if( nodeCount() )
        f.line( "end_of_nodes" );

    if( edgeCount() )
        f.line( "edges: " );
    for( int32 i = 0; i < edgeCount(); ++i )
    {
        f.word( "  " );
        f.value( edgesE[i] );
        f.line( "" );
    }
    if( edgeCount() )
        f.line( "end_of_edges" );
}

void egp_SpatialGraph::readLists( ebs_Fields& f )
{
    init( 0 );
    if( f.in().accept( "nodes:" ) )
        while( !f.in().accept( "end_of_nodes" ) )
        {
            egp_SpatialNode& node = addNode();
            nodeLine( f, node );
            node.groupBits.flag( 31, true );
        }
    if( f.in().accept( "edges:" ) )
        while( !f.in().accept( "end_of_edges" ) )
        {
            egp_Edge edge;
            egp_RawGraph::edge( f, edge );
            addEdge( edge.index1, edge.index2 );
        }
}

ets_Float3DVec egp_SpatialGraph::centroid( const ebs_Flags& maskA ) const
{
    return cluster3D( nodeIndexArr( maskA ) ).center();
}

ets_FloatRect egp_SpatialGraph::boundingBox( const ebs_Flags& maskA ) const
{
    return cluster2D( maskA ).boundingBox();
}

ege_Cluster2D egp_SpatialGraph::cluster2D( const ebs_Flags& maskA ) const
{
    return cluster2D( nodeIndexArr( maskA ) );
}
ege_Cluster2D egp_SpatialGraph::cluster2D( const ebs_IntArr& indexArrA ) const
{
    return ege_Cluster2D( cluster3D( indexArrA ) );
}
ege_Cluster3D egp_SpatialGraph::cluster3D( const ebs_IntArr& indexArrA ) const
{
    ege_Cluster3D cluster;
    cluster.size( indexArrA.size() );
    for( int32 i = 0; i < cluster.size(); ++i )
    {
        checkIndex( indexArrA[i], nodeCount(), "cluster3D( const ebs_IntArr& indexArrA )" );
        cluster[i] = node( indexArrA[i] ).position;
    }
    return cluster;
}

// Goes round the nodes, each time to the one that asks for the smallest turn.
ets_FloatPolygon egp_SpatialGraph::convexHull() const
{
    const ege_Cluster2D points = cluster2D();
    ets_FloatPolygon hull;
    if( points.size() == 0 )
        return hull;
    int32 next = 0;
    for( int32 i = points.size() - 1; i > 0; --i )
        if( points[i].y < points[next].y )
            next = i;

    ebs_IntArr visited;
    ets_Float2DVec direction( 1, 0 );
    while( next >= 0 && !visited.contains( next ) )
    {
        const int32 current = next;
        visited.append( current );
        next = -1;
        float best = -1;
        ets_Float2DVec bestDirection;
        for( int32 i = points.size() - 1; i >= 0; --i )
        {
            ets_Float2DVec towards = ets_float2DVecDiff( points[i], points[current] );
            if( towards.normalize() == 0 || ets_float2DVecDot( towards, direction ) <= best )
                continue;
            best = ets_float2DVecDot( towards, direction );
            bestDirection = towards;
            next = i;
        }
        direction = bestDirection;
    }
    for( int32 i = next < 0 ? 0 : visited.index( next ); i < visited.size(); ++i )
        hull.append( points[visited[i]] );
    return hull;
}

float egp_SpatialGraph::rollAngle() const
{
    ets_Float3DMat rotation = principalMat;
    rotation.normalizeColumns();
    return rotation.rollAngle();
}

void egp_SpatialGraph::setPositions( const ege_Cluster2D& clusterA )
{
    if( clusterA.size() < nodeCount() )
        ert_raiseRangeError(
            "egp_SpatialGraph::setPositions( const ege_Cluster2D& clusterA ): '%i' points for '%i' nodes",
            clusterA.size(), nodeCount() );
    for( int32 i = 0; i < nodeCount(); ++i )
        node( i ).position = clusterA[i];
}

// Moves the selected nodes. True when these are all.
template<class Move>
bool egp_SpatialGraph::move( const ebs_Flags& maskA, const Move& moveA )
{
    int32 count = 0;
    for( int32 i = 0; i < nodeCount(); ++i )
        if( node( i ).isIn( maskA ) )
        {
            node( i ).position = moveA( node( i ).position );
            ++count;
        }
    return count == nodeCount();
}

void egp_SpatialGraph::translate( const ets_Float3DVec& vecA, const ebs_Flags& maskA )
{
    move( maskA, [&]( const ets_Float3DVec& positionA ) { return ets_float3DVecSum( positionA, vecA ); } );
}

// The columns of the matrix are directions: they follow the map, but not its shift.
void egp_SpatialGraph::map( const ets_VectorMap3D& mapA, const ebs_Flags& maskA )
{
    if( !move( maskA, [&]( const ets_Float3DVec& positionA ) { return mapA.apply( positionA ); } ) )
        return;
    for( int32 i = 0; i < 3; ++i )
        principalMat.setColumn( i, ets_float3DVecDiff( mapA.apply( principalMat.column( i ) ), mapA.apply( {} ) ) );
}
void egp_SpatialGraph::map( const ets_VectorMap2D& mapA, const ebs_Flags& maskA )
{
    if( !move( maskA, [&]( const ets_Float3DVec& positionA ) { return mapA.apply( ets_xy( positionA ) ); } ) )
        return;
    for( int32 i = 0; i < 3; ++i )
    {
        const ets_Float3DVec column = principalMat.column( i );
        const ets_Float2DVec mapped = ets_float2DVecDiff( mapA.apply( ets_xy( column ) ), mapA.apply( {} ) );
        principalMat.setColumn( i, { mapped.x, mapped.y, column.z } );
    }
}

void egp_SpatialGraph::transform( const ets_Float3DAlt& altA, const egp_SpatialGraph& graphA, const ebs_Flags& maskA )
{
    *this = graphA;
    if( move( maskA, [&]( const ets_Float3DVec& positionA ) { return altA.apply( positionA ); } ) )
        principalMat = ets_float3DMatProduct( altA.mat, principalMat );
}

void egp_SpatialGraph::rotate( const ets_Float3DMat& matA, const ets_Float3DVec& centerA,
                               const egp_SpatialGraph& graphA, const ebs_Flags& maskA )
{
    const auto rotated = [&]( const ets_Float3DVec& positionA )
    { return ets_float3DVecSum( matA.apply( ets_float3DVecDiff( positionA, centerA ) ), centerA ); };
    *this = graphA;
    if( move( maskA, rotated ) )
        principalMat = ets_float3DMatProduct( matA, principalMat );
}

void egp_SpatialGraph::rotateZ( double angleA, const ets_Float3DVec& centerA, const egp_SpatialGraph& graphA,
                                const ebs_Flags& maskA )
{
    const double cosine = std::cos( angleA ), sine = std::sin( angleA );
    const auto rotated = [&]( const ets_Float3DVec& positionA )
    {
        const ets_Float3DVec offset = ets_float3DVecDiff( positionA, centerA );
        return ets_Float3DVec( float( centerA.x + cosine * offset.x - sine * offset.y ),
                               float( centerA.y + sine * offset.x + cosine * offset.y ), positionA.z );
    };
    *this = graphA;
    if( move( maskA, rotated ) )
        principalMat = ets_float3DMatProduct( ets_Float3DMat().setRotationZ( angleA ), principalMat );
}

void egp_SpatialGraph::scale( float factorA, const ets_Float3DVec& centerA, const egp_SpatialGraph& graphA,
                              const ebs_Flags& maskA )
{
    rotate( ets_Float3DMat::diagonal( factorA, factorA, factorA ), centerA, graphA, maskA );
}

void egp_SpatialGraph::rescale( const egp_SpatialGraph& graphA, const ets_IntRect& sectionA, int32 widthA,
                                int32 heightA )
{
    const float xScale = float( widthA ) / float( sectionA.width() );
    const float yScale = float( heightA ) / float( sectionA.height() );
    const ets_Float2DVec corner( sectionA.vecMin );
    *this = graphA;
    move( egp_ALL,
          [&]( const ets_Float3DVec& positionA )
          {
              return ets_Float3DVec( ( positionA.x - corner.x ) * xScale, ( positionA.y - corner.y ) * yScale,
                                     positionA.z * ( xScale + yScale ) * 0.5f );
          } );
}

void egp_SpatialGraph::alignGroups( const egp_SpatialGraph& graphA, const egp_SpatialGraph& fromA,
                                    const egp_SpatialGraph& toA, const ebs_Flags& maskA )
{
    const ebs_IntArr indices = fromA.nodeIndexArr( maskA );
    const ege_Cluster2D from = fromA.cluster2D( indices ), to = toA.cluster2D( indices );
    const int32 count = indices.size();
    const ets_Float2DAlt alt = from.alt( to, count == 1 ? ets_TRANS : count == 2 ? ets_RIGID_L2 : ets_LINEAR );
    *this = graphA;
    if( count < 2 )
    {
        translate( alt.vec );
        return;
    }

    const auto aligned = [&]( const ets_Float3DVec& positionA ) -> ets_Float3DVec
    {
        ets_Double2DVec pull;
        double weights = 0;
        for( int32 i = 0; i < count; ++i )
        {
            const double sqrDistance = ets_float2DVecDiff( ets_xy( positionA ), from[i] ).sqrNorm();
            const double weight = sqrDistance < 1e-10 ? 1e10 : 1 / sqrDistance;
            pull += ets_Double2DVec( ets_float2DVecDiff( to[i], alt.apply( from[i] ) ) ) *= weight;
            weights += weight;
        }
        return ets_float2DVecSum( alt.apply( ets_xy( positionA ) ), ets_Float2DVec( pull *= 1 / weights ) );
    };
    for( int32 i = 0; i < nodeCount(); ++i )
        node( i ).position = aligned( node( i ).position );
}

// The mean of the pixels that are not 0 in growing squares around a place, until there are enough.
template<class Image>
static float meanAround( const Image& imageA, const ets_Int2DVec& centerA, int32 minCountA )
{
    float sum = 0;
    int32 count = 0;
    bool isInside = true;
    for( int32 radius = 0; isInside && count < minCountA; ++radius )
    {
        isInside = false;
        const auto take = [&]( int64 xA, int64 yA )
        {
            if( xA < 0 || yA < 0 || xA >= imageA.width() || yA >= imageA.height() )
                return;
            isInside = true;
            const auto pixel = imageA.row( int32( yA ) )[xA];
            sum += float( pixel );
            count += pixel != 0;
        };
        const int64 left = int64( centerA.x ) - radius, right = int64( centerA.x ) + radius;
        const int64 top = int64( centerA.y ) - radius, bottom = int64( centerA.y ) + radius;
        for( int64 x = left; x <= right; ++x )
        {
            take( x, top );
            if( radius )
                take( x, bottom );
        }
        for( int64 y = top + 1; y < bottom; ++y )
        {
            take( left, y );
            take( right, y );
        }
    }
    return count ? sum / float( count ) : 0;
}

void egp_SpatialGraph::sampleDepth( const eim_Image& imageA, float factorA, int32 minCountA )
{
    const auto* const bytes = ebs_as<eim_ByteImage>( &imageA );
    const auto* const floats = ebs_as<eim_FloatImage>( &imageA );
    if( !bytes && !floats )
        ert_raiseError( "egp_SpatialGraph::sampleDepth( const eim_Image& imageA, float factorA, int32 minCountA ): "
                        "'%s' holds no depth",
                        imageA.classId().name() );
    for( int32 i = 0; i < nodeCount(); ++i )
    {
        ets_Float3DVec& position = node( i ).position;
        const ets_Int2DVec center( ets_xy( position ) );
        position.z =
            factorA * ( bytes ? meanAround( *bytes, center, minCountA ) : meanAround( *floats, center, minCountA ) );
    }
}

ets_Float3DMat egp_SpatialGraph::rotationFit( const ets_Float3DVecArr& srcA, const ets_Float3DVecArr& dstA,
                                              bool isPictureA )
{
    if( srcA.size() != dstA.size() )
        ert_raiseRangeError(
            "rotationFit( const ets_Float3DVecArr&, const ets_Float3DVecArr&, bool ): '%i' points differ "
            "from '%i'",
            srcA.size(), dstA.size() );
    const ets_Float3DMat square = ege_crossSums( srcA, srcA );
    if( ege_isFlat( square ) )
        return {};
    ets_Float3DMat fit = ets_float3DMatProduct( ege_crossSums( dstA, srcA ), square.inverse() );
    float( &r )[3][3] = fit.at;
    const bool lacksRow =
        std::all_of( r[2], r[2] + 3, []( float elementA ) { return std::fabs( elementA ) < 1e-20f; } );
    if( !isPictureA || !lacksRow )
        return fit;

    // The third column has to be orthogonal to the others, and as long as they are.
    const float u = r[0][2] * r[0][0] + r[1][2] * r[1][0], v = r[0][1] * r[0][2] + r[1][1] * r[1][2];
    const float sqrLength = r[0][0] * r[0][0] + r[0][1] * r[0][1] + r[1][0] * r[1][0] + r[1][1] * r[1][1];
    const float w = sqrLength / 4 - ( r[0][2] * r[0][2] + r[1][2] * r[1][2] ) / 2;
    const float depth = std::sqrt( std::sqrt( w * w + ( u * u + v * v ) / 2 ) + w );
    if( depth == 0 )
        return fit;
    r[2][2] = r[0][0] * r[1][1] - r[0][1] * r[1][0] < 0 ? -depth : depth;
    r[2][0] = -u / r[2][2];
    r[2][1] = -v / r[2][2];
    return fit;
}
