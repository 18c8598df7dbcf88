/*
 * Draws a graph at its own scale, or stretched into a rectangle, and the axes of its principal
 * matrix. Both paint methods hand paintGraph a function that turns a position into a pixel, so
 * edges and nodes share one placement. Colours are set on a clone, since the graphics passed in
 * are const.
 */
#include "egp_SpatialGraph.h"
#include "egr_Graphics.h"

// Draws the edges and, on top of them, the nodes; placeA tells where a position lies on the surface.
template<class Place>
static void paintGraph( const egp_SpatialGraph& graphA, const egr_Graphics& graphicsA, int32 nodeSizeA,
                        const Place& placeA )
{
    egr_GraphicsPtr pen;
    pen = graphicsA.clone();
    pen->setColor( 0, 64, 192 );
    for( int32 i = 0; i < graphA.edgeCount(); ++i )
    {
        const ets_Int2DVec from = placeA( graphA.node( graphA.edge( i ).index1 ).position );
        const ets_Int2DVec to = placeA( graphA.node( graphA.edge( i ).index2 ).position );
        pen->drawLine( from.x, from.y, to.x, to.y );
    }
    for( int32 i = 0; i < graphA.nodeCount(); ++i )
    {
        const egp_SpatialNode& node = graphA.node( i );
        // Group 1 wins over group 2, and both win over the mark: red for the first, yellow for the
        // second alone, magenta for a marked node in neither, green for the rest.
        const bool isFirst = node.isIn( 1 ), isSecond = node.isIn( 2 ), isMarked = node.isIn( 1u << 30 );
        if( isFirst || isSecond )
            pen->setColor( 255, isFirst ? 0 : 255, 0 );
        else
            pen->setColor( isMarked ? 255 : 0, isMarked ? 0 : 255, isMarked ? 255 : 0 );
        const ets_Int2DVec place = placeA( node.position );
        pen->drawPoint( place.x, place.y, nodeSizeA );
    }
}

// Rounds down, so that -0.5 falls on pixel -1 and not on 0, where cutting off the fraction would
// put it.
static ets_Int2DVec pixelAt( double xA, double yA )
{
    return ets_Int2DVec( ets_Double2DVec( std::floor( xA ), std::floor( yA ) ) );
}

void egp_SpatialGraph::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    // A quarter of the mean spacing sets the node size, within 1 and 2. Five nodes on 40 by 45
    // have 360 each, a spacing of about 19, and get 2. An empty graph must not divide by its
    // count.
    const double areaOfNode = nodeCount() ? boundingBox().area() / double( nodeCount() ) : 0;
    const int32 nodeSize = std::clamp( ebs_toInt32( std::sqrt( areaOfNode ) * 0.25 ), 1, 2 );
    paintGraph( *this, graphicsA, nodeSize,
                [=]( const ets_Float3DVec& positionA ) {
                    return pixelAt( positionA.x, positionA.y ) += { xA, yA };
                } );
}

void egp_SpatialGraph::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const
{
    const ets_IntRect box( boundingBox() );
    // The scales below divide by the sides less 1, so a side of 1 would divide by zero.
    if( box.width() < 2 || box.height() < 2 )
    {
        ert_printMessage( "egp_SpatialGraph::paint( const egr_Graphics&, int32, int32, int32, bool ): width (%d) or "
                          "height (%d) of bounding box illegal, unable to expand",
                          box.width(), box.height() );
        return;
    }
    // First and last pixels map onto each other: a box 41 wide drawn 101 wide has the scale 100 /
    // 40 = 2.5, and a position 40 from the left edge lands on xA + 100.
    const double xScale = double( widthA - 1 ) / ( box.width() - 1 );
    const double yScale = double( heightA - 1 ) / ( box.height() - 1 );
    paintGraph( *this, graphicsA, widthA < 65 ? 1 : 2,
                [=]( const ets_Float3DVec& positionA ) {
                    return pixelAt( xScale * ( positionA.x - box.vecMin.x ),
                                    yScale * ( positionA.y - box.vecMin.y ) ) += { xA, yA };
                } );
}

void egp_SpatialGraph::paintAxes( int32 xA, int32 yA, const egr_Graphics& graphicsA ) const
{
    const ets_Float3DVec center = centroid();
    const ets_Int2DVec from = pixelAt( center.x, center.y ) += { xA, yA };
    const int32 colors[3][3] = { { 255, 0, 0 }, { 0, 255, 0 }, { 0, 255, 255 } };
    egr_GraphicsPtr pen;
    pen = graphicsA.clone();
    for( int32 axis = 0; axis < 3; ++axis )
    {
        // A column of length 1 becomes 32 pixels, shortened as it tilts out of the image because
        // its z is dropped. For the identity the third axis shrinks to a point.
        const ets_Float3DVec column = principalMat.column( axis );
        const ets_Int2DVec to = pixelAt( center.x + 32 * column.x, center.y + 32 * column.y ) += { xA, yA };
        pen->setColor( colors[axis][0], colors[axis][1], colors[axis][2] );
        pen->drawLine( from.x, from.y, to.x, to.y );
    }
}
