/*
 * Implements ordered point sets: filling, moving, mapping between a section and a target size, and
 * fitting one set onto another. Resizing goes through the virtual size(), so that a derived class
 * can keep data of its own in step with the points. The fit in alt() runs in stages: typeFor()
 * picks a kind that the number of points can support, PairSums gathers sums about both centres,
 * linearPart() turns them into a matrix, and the shift follows from the centres.
 */
#include "ege_Cluster2D.h"

#include "ebs_Elements.h"
#include "ege_Cluster3D.h"
#include "ege_Points.h"

void ege_Cluster2D::fields( ebs_Fields& f )
{
    f.version( ege_Cluster2D::record(), 100, ebs_INLINE );
    f.list( *this );
}

bool ege_Cluster2D::operator==( const ebs_Object& objectA ) const
{
    const auto* const cluster = ebs_as<ege_Cluster2D>( &objectA );
    // Points are compared exactly, without tolerance, and clusters of different size are unequal.
    return cluster && ebs_Object::operator==( objectA ) &&
           std::equal( begin(), end(), cluster->begin(), cluster->end() );
}

void ege_Cluster2D::import( const ege_Cluster3D& clusterA )
{
    size( clusterA.size() );
    std::transform( clusterA.begin(), clusterA.end(), begin(), ets_xy );
}
bool ege_Cluster2D::convert( const ebs_Object& objectA )
{
    return ebs_import<ege_Cluster3D>( *this, objectA );
}

void ege_Cluster2D::append( const ege_Cluster2D& clusterA )
{
    ege_append( *this, clusterA );
}
void ege_Cluster2D::setPoint( int32 indexA, const ege_Cluster2D& clusterA, int32 srcIndexA )
{
    ( *this )[indexA] = clusterA[srcIndexA];
}

void ege_Cluster2D::grid( float x0A, float y0A, int32 nxA, int32 nyA, float dxA, float dyA )
{
    // Going through size 0 makes all points new, which also resets the radii of a ball cluster to
    // 0.
    free();
    size( ege_gridSize( nxA, nyA ) );
    for( int32 j = 0; j < nyA; ++j )
        for( int32 i = 0; i < nxA; ++i )
            ( *this )[i + j * nxA] = { x0A + float( i ) * dxA, y0A + float( j ) * dyA };
}
void ege_Cluster2D::grid( int32 nxA, int32 nyA, const ets_FloatRect& rectA )
{
    // There is one gap less than there are points: 5 columns over a width of 10 are 2.5 apart, and
    // the last lies on the far edge. A single column has no gap, stays at the corner and must not
    // divide by 0.
    const float dx = nxA > 1 ? rectA.width() / float( nxA - 1 ) : 0;
    const float dy = nyA > 1 ? rectA.height() / float( nyA - 1 ) : 0;
    grid( rectA.vecMin.x, rectA.vecMin.y, nxA, nyA, dx, dy );
}

ets_Float2DVec ege_Cluster2D::center() const
{
    return ege_center( *this );
}
void ege_Cluster2D::translate( const ets_Float2DVec& vecA )
{
    for( ets_Float2DVec& point : *this )
        point += vecA;
}
void ege_Cluster2D::scale( float factorA, const ets_Float2DVec& centerA )
{
    ege_scaleAbout( *this, factorA, centerA );
}
void ege_Cluster2D::rotate( float angleA, const ets_Float2DVec& centerA )
{
    const double cosine = std::cos( double( angleA ) ), sine = std::sin( double( angleA ) );
    for( ets_Float2DVec& point : *this )
    {
        // The offset is kept apart because both new coordinates need both old ones. A positive
        // angle turns the x axis towards the y axis: a quarter turn takes (1, 0) to (0, 1).
        const ets_Float2DVec offset = ets_float2DVecDiff( point, centerA );
        point = { float( centerA.x + offset.x * cosine - offset.y * sine ),
                  float( centerA.y + offset.x * sine + offset.y * cosine ) };
    }
}
void ege_Cluster2D::map( const ets_VectorMap2D& mapA )
{
    for( ets_Float2DVec& point : *this )
        point = mapA.apply( point );
}

// The signature is passed in so that the error names the method that was called. The result refers
// to the argument itself, not to a copy.
static const ege_Cluster2D& clusterOf( const ege_Object2D& object2DA, const char* signatureA )
{
    const auto* const cluster = ebs_as<ege_Cluster2D>( &object2DA );
    if( !cluster )
        ert_raiseError( "%s: object2DA '%s' is not an ege_Cluster2D ", signatureA, object2DA.classId().name() );
    return *cluster;
}

void ege_Cluster2D::rescale( const ege_Object2D& object2DA, const ets_FloatRect& sectionA, float tgtWidthA,
                             float tgtHeightA )
{
    const ege_Cluster2D& source =
        clusterOf( object2DA, "ege_Cluster2D::rescale( const ege_Object2D& object2DA, const ets_FloatRect& sectionA, "
                              "int32 tgtWidthA, int32 tgtHeightA )" );
    size( source.size() );
    // With a section that starts at 10 and is 20 wide, and a target width of 100, x = 15 becomes
    // 25. The section must have a width and a height other than 0.
    for( int32 i = 0; i < size(); ++i )
        ( *this )[i] = { ( source[i].x - sectionA.vecMin.x ) * tgtWidthA / sectionA.width(),
                         ( source[i].y - sectionA.vecMin.y ) * tgtHeightA / sectionA.height() };
}
void ege_Cluster2D::invRescale( const ege_Object2D& object2DA, const ets_FloatRect& sectionA, float srcWidthA,
                                float srcHeightA )
{
    const ege_Cluster2D& source =
        clusterOf( object2DA, "ege_Cluster2D::invRescale( const ege_Object2D& object2DA, const ets_FloatRect& "
                              "sectionA, int32 srcWidthA, int32 srcHeightA )" );
    size( source.size() );
    // The way back from rescale(): with the same numbers 25 becomes 10 + 25 * 20 / 100 = 15. Here
    // the source sizes are the divisors and must not be 0.
    for( int32 i = 0; i < size(); ++i )
        ( *this )[i] = { sectionA.vecMin.x + source[i].x * sectionA.width() / srcWidthA,
                         sectionA.vecMin.y + source[i].y * sectionA.height() / srcHeightA };
}

void ege_Cluster2D::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    ege_paintPoints( *this, graphicsA, xA, yA );
}

ets_FloatRect ege_Cluster2D::boundingBox() const
{
    if( size() == 0 )
        return {};
    // Starting from the first point instead of zeros keeps the origin out of the box unless the
    // points reach it.
    ets_FloatRect box( ( *this )[0], ( *this )[0] );
    for( const ets_Float2DVec& point : *this )
    {
        box.vecMin = { std::min( box.vecMin.x, point.x ), std::min( box.vecMin.y, point.y ) };
        box.vecMax = { std::max( box.vecMax.x, point.x ), std::max( box.vecMax.y, point.y ) };
    }
    return box;
}

float ege_Cluster2D::rmsRadius() const
{
    // A single point lies on its own centre, and without points the division would be by 0.
    return size() < 2 ? 0 : std::sqrt( ege_spread( *this, center() ) / float( size() ) );
}

// Few points tell less than the kind asks for.
static ets_AltType typeFor( int32 countA, ets_AltType altTypeA )
{
    switch( altTypeA )
    {
    case ets_TRANS_SCALE:
    case ets_RIGID:
        // One point fixes a shift but neither a scale nor an angle.
        return countA == 1 ? ets_TRANS : altTypeA;
    case ets_LINEAR:
    case ets_RIGID_MIRROR:
        // Two points always lie in a line, so they cannot show a reflection or determine a full
        // matrix.
        return countA == 1 ? ets_TRANS : countA == 2 ? ets_RIGID : altTypeA;
    // The kinds with L2 stay as they are even for one point; linearPart() gives them the identity
    // when the source has no spread.
    default:
        return altTypeA;
    }
}

namespace
{

// The sums over a pair of clusters, as seen from their centres. Four combinations of the cross sums tell how well a
// rotation and a reflection fit: along their direction the fit is best, and the length is its quality.
struct PairSums
{
    PairSums( const ege_Cluster2D& srcA, const ege_Cluster2D& dstA )
        : srcCenter( srcA.center() ), dstCenter( dstA.center() ), srcSpread( ege_spread( srcA, srcCenter ) ),
          dstSpread( ege_spread( dstA, dstCenter ) )
    {
        for( int32 i = 0; i < srcA.size(); ++i )
        {
            const ets_Float2DVec a = ets_float2DVecDiff( srcA[i], srcCenter );
            const ets_Float2DVec b = ets_float2DVecDiff( dstA[i], dstCenter );
            square.xx += a.x * a.x;
            square.xy += a.x * a.y;
            square.yy += a.y * a.y;
            cross.xx += b.x * a.x;
            cross.xy += b.x * a.y;
            cross.yx += b.y * a.x;
            cross.yy += b.y * a.y;
        }
        square.yx = square.xy;
    }
    // The source points (1, 0) and (-1, 0) turned to (0, 1) and (0, -1) give cross.yx = 2 and
    // zeros elsewhere, so this is (0, 2): the cosine and sine of a quarter turn, times the spread
    // of the source.
    ets_Float2DVec rotation() const { return { cross.xx + cross.yy, cross.yx - cross.xy }; }
    ets_Float2DVec reflection() const { return { cross.xx - cross.yy, cross.yx + cross.xy }; }

    // The centres must be declared before the spreads, since members are initialized in this order
    // and the spreads are computed from the centres.
    ets_Float2DVec srcCenter, dstCenter;
    float srcSpread, dstSpread;
    ets_Float2DMat square; // source by source
    ets_Float2DMat cross;  // destination by source
};

// A vector of length 1 gives a pure rotation; a longer one also scales by its length, which the
// kinds with L2 rely on.
ets_Float2DMat rotationAlong( const ets_Float2DVec& vecA )
{
    return { vecA.x, -vecA.y, vecA.y, vecA.x };
}
ets_Float2DMat reflectionAlong( const ets_Float2DVec& vecA )
{
    return { vecA.x, vecA.y, vecA.y, -vecA.x };
}

ets_Float2DVec direction( ets_Float2DVec vecA )
{
    // Keeps a vector of length 0 away from normalize(); it becomes (0, 1).
    if( std::fabs( vecA.x ) < 1e-20f )
        return { 0, vecA.y < 0 ? -1.0f : 1.0f };
    vecA.normalize();
    return vecA;
}

ets_Float2DMat linearPart( const PairSums& sumsA, ets_AltType altTypeA )
{
    const ets_Float2DMat identity( 1, 0, 0, 1 );
    const float scale = ege_scale( sumsA.srcSpread, sumsA.dstSpread );
    // Points in a line have no area and no orientation but what rounding makes of them.
    const bool hasArea = sumsA.square.det() > 1e-5f * sumsA.srcSpread * sumsA.srcSpread;
    // Negative if the points are mirrored: for an exact linear map this is the determinant of the
    // map times that of the source sums, which is not negative.
    const float orientation = sumsA.cross.det();
    switch( altTypeA )
    {
    case ets_TRANS:
        return identity;
    case ets_TRANS_SCALE:
        return { scale, 0, 0, scale };
    case ets_RIGID:
        return rotationAlong( direction( sumsA.rotation() ) ) *= scale;
    case ets_RIGID_MIRROR:
        // The small margin lets points nearly in a line, whose sign is arbitrary, count as
        // rotated.
        return ( orientation < -1e-6f * sumsA.srcSpread * sumsA.dstSpread
                     ? reflectionAlong( direction( sumsA.reflection() ) )
                     : rotationAlong( direction( sumsA.rotation() ) ) ) *= scale;
    case ets_LINEAR:
        // The least squares matrix is the cross sums times the inverse of the source sums. The
        // inversion works on a copy because sumsA is const.
        return hasArea ? ets_float2DMatProduct( sumsA.cross, ets_Float2DMat( sumsA.square ).invert() ) : identity;
    case ets_RIGID_L2:
    case ets_RIGID_MIRROR_L2:
        if( sumsA.srcSpread < 1e-20f )
            return identity;
        // The vectors are not normalized here, so their length carries the scale. Points (1, 0)
        // and (-1, 0) moved to (2, 0) and (-2, 0) give the vector (4, 0) and a source spread of 2,
        // hence the factor 2.
        return ( altTypeA == ets_RIGID_L2 || orientation > 0 ? rotationAlong( sumsA.rotation() )
                                                             : reflectionAlong( sumsA.reflection() ) ) *=
               1 / sumsA.srcSpread;
    default:
        ert_raiseError( "ets_Float2DAlt ege_Cluster2D::alt( const ege_Cluster2D& clusterA, ets_AltType altTypeA ) "
                        "const: altType '%s' is not handled",
                        ets_string( altTypeA ) );
    }
}

} // namespace

ets_Float2DAlt ege_Cluster2D::alt( const ege_Cluster2D& clusterA, ets_AltType altTypeA ) const
{
    if( clusterA.size() != size() )
        ert_raiseError( "ets_Float2DAlt ege_Cluster2D::alt( const ege_Cluster2D& clusterA, ets_AltType altTypeA ) "
                        "const: clusterA.size() = '%i' differs from size() = '%i' ",
                        clusterA.size(), size() );
    // No points means no centre to work from, and linearPart() has no case for ets_IDENTITY and
    // would raise an error.
    if( size() == 0 || altTypeA == ets_IDENTITY )
        return ets_Float2DAlt().setIdentity();
    const PairSums sums( *this, clusterA );
    const ets_Float2DMat mat = linearPart( sums, typeFor( size(), altTypeA ) );
    // The shift is chosen so that centre falls on centre. With a scale of 2, the centres (1, 2)
    // and (5, 5) give (5, 5) - (2, 4) = (3, 1).
    return { ets_float2DVecDiff( sums.dstCenter, mat.apply( sums.srcCenter ) ), mat };
}

void ege_Cluster2DArr::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED, ebs_VALUE );
    ebs_elements( f, *this );
}
bool ege_Cluster2DArr::operator==( const ebs_Object& objectA ) const
{
    const auto* const arr = ebs_as<ege_Cluster2DArr>( &objectA );
    // Clusters are compared pairwise in order, and arrays of different length are unequal.
    return arr && std::equal( begin(), end(), arr->begin(), arr->end() );
}
