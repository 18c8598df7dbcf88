/*
 * Extends a cluster by a radius for each point. Each operation lets the base class handle the
 * points first and then brings the radii into line, so that both arrays keep the same length and
 * order. Plain clusters are accepted as sources too, but have no radii to give.
 */
#include "ebs_Fields.h"
#include "ege_Cluster2D.h"
#include "ege_Points.h"

void ege_BallCluster2D::fields( ebs_Fields& f )
{
    ege_Cluster2D::fields( f );
    f.version( record(), 100, ebs_NAMED, ebs_VALUE );
    f( "radius arr = ", radiusArr );
    // The two arrays are stored separately, so their lengths could disagree when read.
    f.check( radiusArr.size() == size(), "each point has a radius" );
}

bool ege_BallCluster2D::convert( const ebs_Object& objectA )
{
    const auto* const cluster = ebs_as<ege_Cluster2D>( &objectA );
    if( cluster )
    {
        size( cluster->size() );
        std::copy( cluster->begin(), cluster->end(), begin() );
    }
    return cluster;
}

void ege_BallCluster2D::size( int32 sizeA )
{
    const int32 before = radiusArr.size();
    ege_Cluster2D::size( sizeA );
    radiusArr.size( sizeA, true );
    // Growing from 3 to 5 clears the radii 3 and 4; shrinking from 5 to 3 clears none.
    std::fill( radiusArr.begin() + std::min( before, size() ), radiusArr.end(), 0.0f );
}
void ege_BallCluster2D::append( const ets_Float2DVec& vecA )
{
    ege_Cluster2D::append( vecA );
    radiusArr.append( 0 );
}
void ege_BallCluster2D::append( const ege_Cluster2D& clusterA )
{
    const auto* const balls = ebs_as<ege_BallCluster2D>( &clusterA );
    // Both are taken before the append, since a cluster appended to itself would otherwise report
    // its new size.
    const int32 first = size(), count = clusterA.size();
    ege_Cluster2D::append( clusterA );
    for( int32 i = 0; balls && i < count; ++i )
        radiusArr[first + i] = balls->radiusArr[i];
}
void ege_BallCluster2D::setPoint( int32 indexA, const ege_Cluster2D& clusterA, int32 srcIndexA )
{
    ege_Cluster2D::setPoint( indexA, clusterA, srcIndexA );
    if( const auto* const balls = ebs_as<ege_BallCluster2D>( &clusterA ) )
        radiusArr[indexA] = balls->radiusArr[srcIndexA];
}

void ege_BallCluster2D::scale( float factorA, const ets_Float2DVec& centerA )
{
    ege_Cluster2D::scale( factorA, centerA );
    radiusArr *= factorA;
}
void ege_BallCluster2D::map( const ets_VectorMap2D& mapA )
{
    ege_Cluster2D::map( mapA );
    const auto* const alt = ebs_as<ets_Float2DAlt>( &mapA );
    // The determinant is the factor for areas, so its root is the mean one for lengths: stretching
    // by 2 and 8 gives 16, and radii grow by 4. A mirroring map has a negative one, hence the
    // absolute value.
    if( const auto* const mat = alt ? &alt->mat : ebs_as<ets_Float2DMat>( &mapA ) )
        radiusArr *= std::sqrt( std::fabs( mat->det() ) );
}
static void takeRadii( ege_BallCluster2D& targetA, const ege_Object2D& object2DA )
{
    if( const auto* const balls = ebs_as<ege_BallCluster2D>( &object2DA ) )
        targetA.radiusArr = balls->radiusArr;
}
void ege_BallCluster2D::rescale( const ege_Object2D& object2DA, const ets_FloatRect& sectionA, float tgtWidthA,
                                 float tgtHeightA )
{
    ege_Cluster2D::rescale( object2DA, sectionA, tgtWidthA, tgtHeightA );
    takeRadii( *this, object2DA );
    // A ball stays round, so it gets the mean of both factors: a section of 100 by 50 brought to
    // 200 by 200 gives ( 4 + 2 ) / 2 = 3.
    radiusArr *= ( tgtHeightA / sectionA.height() + tgtWidthA / sectionA.width() ) / 2;
}
void ege_BallCluster2D::invRescale( const ege_Object2D& object2DA, const ets_FloatRect& sectionA, float srcWidthA,
                                    float srcHeightA )
{
    ege_Cluster2D::invRescale( object2DA, sectionA, srcWidthA, srcHeightA );
    takeRadii( *this, object2DA );
    // Undoes rescale() exactly only if both directions scale alike: the same sizes give 0.375
    // here, not a third.
    radiusArr *= ( sectionA.height() / srcHeightA + sectionA.width() / srcWidthA ) / 2;
}

void ege_BallCluster2D::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    egr_GraphicsPtr pen;
    // The colour is set on a clone, so the caller's graphics keep their own.
    pen = graphicsA.clone();
    pen->setColor( 0, 255, 0 );
    for( int32 i = 0; i < size(); ++i )
    {
        ets_Int2DVec pixel;
        pixel.import( ( *this )[i], ebs_NEAREST );
        pen->drawBall( pixel.x + xA, pixel.y + yA, ebs_toInt32( radiusArr[i] ) );
    }
}
