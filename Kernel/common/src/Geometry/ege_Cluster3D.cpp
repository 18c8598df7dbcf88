/*
 * Moves ordered points in space and fits maps that carry one point set onto another or onto a flat
 * picture. alt() lowers the wanted type to what the number of points can settle, takes the matrix
 * from linearPart() and then picks the shift that brings centre onto centre. ege_rigidAlt() starts
 * from a linear fit to the picture, makes its two rows orthogonal and equally long, and adds their
 * cross product as the third. Both pair points by index, so differing counts raise an error.
 */
#include "ege_Cluster3D.h"

#include "ebs_Elements.h"
#include "ege_Points.h"
#include "esm_StreamRef.h"
#include "est_Svd.h"

void ege_Object3D::fields( ebs_Fields& f )
{
    f.version( ege_Object3D::record(), 100, ebs_NAMED, ebs_VALUE );
}
void ege_Object3D::paint( const egr_Graphics&, int32, int32 ) const
{
    ert_raiseNotImplementedError( "ege_Object3D::paint( egr_Graphics&, int32, int32 ): not implemented" );
}

void ege_Cluster3D::fields( ebs_Fields& f )
{
    ege_Object3D::fields( f );
    f.version( record(), 100, "version nr. of ege_Cluster3D = ", ebs_VALUE );
    f.list( *this );
}

bool ege_Cluster3D::operator==( const ebs_Object& objectA ) const
{
    const auto* const cluster = ebs_as<ege_Cluster3D>( &objectA );
    // The four-iterator form also compares the lengths, so a cluster does not match a longer one
    // that merely starts alike.
    return cluster && std::equal( begin(), end(), cluster->begin(), cluster->end() );
}

void ege_Cluster3D::import( const ege_Cluster2D& clusterA )
{
    size( clusterA.size() );
    std::copy( clusterA.begin(), clusterA.end(), begin() );
}
bool ege_Cluster3D::convert( const ebs_Object& objectA )
{
    return ebs_import<ege_Cluster2D>( *this, objectA );
}

void ege_Cluster3D::append( const ege_Cluster3D& clusterA )
{
    ege_append( *this, clusterA );
}

void ege_Cluster3D::grid( float x0A, float y0A, float z0A, int32 nxA, int32 nyA, int32 nzA, float dxA, float dyA,
                          float dzA )
{
    size( ege_gridSize( nxA, nyA, nzA ) );
    // Point (i, j, k) lands at index i + nxA * (j + nyA * k): with 3 by 2 points per layer, (1, 1,
    // 1) is at 1 + 3 * (1 + 2) = 10. If a side is zero or negative the size is 0, and the loops
    // never reach the write.
    ets_Float3DVec* out = begin();
    for( int32 k = 0; k < nzA; ++k )
        for( int32 j = 0; j < nyA; ++j )
            for( int32 i = 0; i < nxA; ++i )
                *out++ = { x0A + float( i ) * dxA, y0A + float( j ) * dyA, z0A + float( k ) * dzA };
}

ets_Float3DVec ege_Cluster3D::center() const
{
    return ege_center( *this );
}
void ege_Cluster3D::translate( const ets_Float3DVec& vecA )
{
    for( ets_Float3DVec& point : *this )
        point += vecA;
}
void ege_Cluster3D::scale( float factorA, const ets_Float3DVec& centerA )
{
    ege_scaleAbout( *this, factorA, centerA );
}
void ege_Cluster3D::map( const ets_VectorMap3D& mapA )
{
    for( ets_Float3DVec& point : *this )
        point = mapA.apply( point );
}
void ege_Cluster3D::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    ege_paintPoints( *this, graphicsA, xA, yA );
}

static ets_FloatMat toFloatMat( const ets_Float3DMat& matA )
{
    ets_FloatMat mat( 3, 3 );
    for( int32 row = 0; row < 3; ++row )
        std::copy_n( matA.at[row], 3, mat[row].begin() );
    return mat;
}
static ets_Float3DMat toFloat3DMat( const ets_FloatMat& matA )
{
    ets_Float3DMat mat;
    for( int32 row = 0; row < 3; ++row )
        std::copy_n( matA[row].begin(), 3, mat.at[row] );
    return mat;
}

// One point settles only a shift, and two add a size. Three lie in a plane, so their cross sums
// have no usable inverse and a linear fit becomes a rigid one. Other types, such as
// ets_RIGID_MIRROR, pass through unchanged.
static ets_AltType typeFor( int32 countA, ets_AltType altTypeA )
{
    const bool isLinear = altTypeA == ets_LINEAR, isRigid = altTypeA == ets_RIGID || isLinear;
    if( countA == 1 && ( isRigid || altTypeA == ets_TRANS_SCALE ) )
        return ets_TRANS;
    if( countA == 2 && isRigid )
        return ets_TRANS_SCALE;
    return countA == 3 && isLinear ? ets_RIGID : altTypeA;
}

static ets_Float3DMat linearPart( const ege_Cluster3D& srcA, const ege_Cluster3D& dstA, ets_AltType altTypeA )
{
    // Spreads are sums of squares, so the scale is a root: 2 against 8 gives 2.
    const float scale = ege_scale( ege_spread( srcA, srcA.center() ), ege_spread( dstA, dstA.center() ) );
    const ets_Float3DMat scaling = ets_Float3DMat::diagonal( scale, scale, scale );
    switch( altTypeA )
    {
    case ets_TRANS:
        return ets_Float3DMat::identity();
    case ets_TRANS_SCALE:
        return scaling;
    case ets_RIGID:
    {
        ets_FloatMat u, v;
        ebs_FloatArr d;
        // Multiplying u by transposed v leaves out the singular values in d. The product is
        // orthogonal, and size comes from scale alone.
        est_svd( toFloatMat( ege_crossSums( dstA, srcA ) ), u, d, v );
        return toFloat3DMat( ets_floatMatProduct( u, v.transposed() ) ) *= scale;
    }
    case ets_LINEAR:
    {
        // Least squares: the cross sums of target and source times the inverse of the source's
        // own. Flat points cannot be inverted this way and get plain scaling instead.
        const ets_Float3DMat square = ege_crossSums( srcA, srcA );
        if( !ege_isFlat( square ) )
            return ets_float3DMatProduct( ege_crossSums( dstA, srcA ), square.inverse() );
        esm_cout.write( "no success" );
        esm_cout.endl();
        return scaling;
    }
    case ets_TRANS_SCALE_XYZ:
    {
        // The diagonals hold squared offsets along each axis. Their roots carry no sign, so a
        // flipped axis comes out as a positive stretch.
        const ets_Float3DMat src = ege_crossSums( srcA, srcA ), dst = ege_crossSums( dstA, dstA );
        return ets_Float3DMat::diagonal( ege_scale( src.at[0][0], dst.at[0][0] ),
                                         ege_scale( src.at[1][1], dst.at[1][1] ),
                                         ege_scale( src.at[2][2], dst.at[2][2] ) );
    }
    default:
        ert_raiseError( "ets_Float3DAlt ege_Cluster3D::alt( const ege_Cluster3D& clusterA, ets_AltType altTypeA ) "
                        "const: altType '%s' is not handled",
                        ets_string( altTypeA ) );
    }
}

ets_Float3DAlt ege_Cluster3D::alt( const ege_Cluster3D& clusterA, ets_AltType altTypeA ) const
{
    if( clusterA.size() != size() )
        ert_raiseError( "ets_Float3DAlt ege_Cluster3D::alt( const ege_Cluster3D& clusterA, ets_AltType altTypeA ) "
                        "const: clusterA.size() = '%i' differs from size() = '%i' ",
                        clusterA.size(), size() );
    // Stands before the type is looked at, so empty clusters get the identity even for a type that
    // linearPart() refuses.
    if( size() == 0 || altTypeA == ets_IDENTITY )
        return ets_Float3DAlt().setIdentity();
    const ets_Float3DMat mat = linearPart( *this, clusterA, typeFor( size(), altTypeA ) );
    return { ets_float3DVecDiff( clusterA.center(), mat.apply( center() ) ), mat };
}

// Makes two rows orthogonal, each giving way as much as the other.
static void orthogonalize( ets_Float3DVec& row1A, ets_Float3DVec& row2A )
{
    ets_Float3DVec sum = ets_float3DVecSum( row1A, row2A );
    const double sqrNorm = sum.sqrNorm();
    if( sqrNorm < 1e-20 )
        return;
    // Taking k times the sum from both rows makes them orthogonal when k * k - k + overlap = 0;
    // the smaller root changes them least. Rows (1, 0) and (0.6, 0.8) have overlap 0.6 / 3.2 =
    // 0.1875, so k = 0.25 and they become (0.6, -0.2) and (0.2, 0.6). Overlap exceeds 0.25 only by
    // rounding, which std::max catches.
    const float overlap = float( ets_float3DVecDot( row1A, row2A ) / sqrNorm );
    sum *= float( 0.5 - std::sqrt( std::max( 0.0, 0.25 - overlap ) ) );
    row1A -= sum;
    row2A -= sum;
}

// What carries the offsets of a model's points to those in its picture. Where they lie in a plane, as three always do,
// their depth follows from x and y and tells nothing; in a line, as eyes and the root of the nose do, they only tell a
// turn in the picture. Landmarks are not found exactly enough for what is flatter than a hundredth of its width.
static ets_Float3DMat projection( const ege_Cluster3D& srcA, const ege_Cluster2D& dstA )
{
    constexpr float flatness = 1e-4f; // as a square
    const ets_Float3DMat square = ege_crossSums( srcA, srcA );
    const ets_Float2DMat seen( square.at[0][0], square.at[0][1], square.at[1][0], square.at[1][1] );
    const float spread = seen.xx + seen.yy, area = seen.det();
    // Squared spreads of 100 and 0.01 along the two main directions, lengths of 10 and 0.1, give
    // an area of 1 and a limit of about 1: just a line.
    const bool isLine = area <= flatness * spread * spread;
    // The determinant divided by area is the squared depth left once x and y have predicted what
    // they can.
    const bool isFlat = isLine || ege_isFlat( square ) || square.det() <= flatness * spread * area;
    if( isFlat && spread > 0 )
        return ets_Float3DAlt( ege_Cluster2D( srcA ).alt( dstA, isLine ? ets_RIGID_L2 : ets_LINEAR ) ).mat;
    return ets_float3DMatProduct( ege_crossSums( dstA, srcA ), square.inverse() );
}

ets_Float3DAlt ege_rigidAlt( const ege_Cluster3D& srcA, const ege_Cluster2D& dstA )
{
    if( srcA.size() != dstA.size() )
        ert_raiseError( "%s:\ncluster-sizes differ",
                        "ets_Float3DAlt ege_rigidAlt( const ege_Cluster3D& srcA, const ege_Cluster2D& dstA )" );
    const ets_Float3DMat fit = projection( srcA, dstA );
    ets_Float3DVec row1 = fit.row( 0 ), row2 = fit.row( 1 );
    orthogonalize( row1, row2 );
    // Must be taken before the rows are normalized. It is the root mean square of their lengths: 1
    // and 3 give about 2.24.
    const float scale = float( std::sqrt( ( row1.sqrNorm() + row2.sqrNorm() ) * 0.5 ) );
    for( ets_Float3DVec* const row : { &row1, &row2 } )
        if( row->sqrNorm() >= 1e-20 )
            row->normalize();
    // The cross product keeps the three rows right-handed, so the fit cannot mirror the model.
    const ets_Float3DVec row3 = ets_float3DVecCross( row1, row2 );
    const ets_Float3DMat mat =
        ets_float3DMatScale( { row1.x, row1.y, row1.z, row2.x, row2.y, row2.z, row3.x, row3.y, row3.z }, scale );
    return { ets_float3DVecDiff( dstA.center(), mat.apply( srcA.center() ) ), mat };
}

void ege_Cluster3DArr::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED, ebs_VALUE );
    ebs_elements( f, *this );
}
bool ege_Cluster3DArr::operator==( const ebs_Object& objectA ) const
{
    const auto* const arr = ebs_as<ege_Cluster3DArr>( &objectA );
    return arr && std::equal( begin(), end(), arr->begin(), arr->end() );
}
