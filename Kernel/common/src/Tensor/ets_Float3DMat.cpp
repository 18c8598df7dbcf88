/*
 * Implements the 3 x 3 matrices: reading and writing, arithmetic, inversion, and rotations both
 * built and taken apart. setTiltRotation() and the three angle methods belong together: the third
 * column gives tilt and azimuth, and rollAngle() undoes that tilt to find the turn that remains.
 * Changing a sign or the order of a product in one of them means changing the others.
 */
#include "ets_Float3DMat.h"

#include "ets_Tuple.h"

// Takes the array by reference, so that its element type is deduced and reading can fill it.
template<class Number>
static void rows( ebs_Fields& f, Number ( &rowsA )[3][3] )
{
    f.word( "( " );
    ets_tuple( f, rowsA[0][0], rowsA[0][1], rowsA[0][2] );
    f.word( ", " );
    ets_tuple( f, rowsA[1][0], rowsA[1][1], rowsA[1][2] );
    f.word( ", " );
    ets_tuple( f, rowsA[2][0], rowsA[2][1], rowsA[2][2] );
    f.word( " )" );
}

void ets_Float3DMat::fields( ebs_Fields& f )
{
    rows( f, at );
}
void ets_Double3DMat::fields( ebs_Fields& f )
{
    rows( f, at );
}

esm_InStream& ets_Float3DMat::read( esm_InStream& inA )
{
    // Without the class record next in the stream, the bare rows are read.
    if( record().isNext( inA ) )
        return ets_VectorMap3D::read( inA );
    ebs_Fields f( inA );
    fields( f );
    return inA;
}

bool ets_Float3DMat::operator==( const ets_Float3DMat& matA ) const
{
    // Walks the nine elements as one run, from at[0][0] to just past at[2][2].
    return std::equal( at[0], at[2] + 3, matA.at[0], ebs_floatEqual );
}
bool ets_Double3DMat::operator==( const ets_Double3DMat& matA ) const
{
    return std::equal( at[0], at[2] + 3, matA.at[0], ebs_doubleEqual );
}

ets_Float3DMat& ets_Float3DMat::operator+=( const ets_Float3DMat& matA )
{
    for( int32 row = 0; row < 3; ++row )
        for( int32 column = 0; column < 3; ++column )
            at[row][column] += matA.at[row][column];
    return *this;
}

ets_Float3DMat& ets_Float3DMat::operator*=( float factorA )
{
    for( auto& row : at )
        for( float& element : row )
            element *= factorA;
    return *this;
}

ets_Float3DMat ets_float3DMatSum( ets_Float3DMat mat1A, const ets_Float3DMat& mat2A )
{
    return mat1A += mat2A;
}

ets_Float3DMat ets_float3DMatScale( ets_Float3DMat matA, float factorA )
{
    return matA *= factorA;
}

// Each column of the product is mat1A applied to that column of mat2A, so mat2A acts first on a
// vector.
ets_Float3DMat ets_float3DMatProduct( const ets_Float3DMat& mat1A, const ets_Float3DMat& mat2A )
{
    ets_Float3DMat product;
    for( int32 column = 0; column < 3; ++column )
        product.setColumn( column, mat1A.apply( mat2A.column( column ) ) );
    return product;
}

void ets_Float3DMat::setColumn( int32 indexA, const ets_Float3DVec& columnA )
{
    at[0][indexA] = columnA.x;
    at[1][indexA] = columnA.y;
    at[2][indexA] = columnA.z;
}

void ets_Float3DMat::normalizeColumns()
{
    for( int32 column = 0; column < 3; ++column )
        setColumn( column, this->column( column ).normalized() );
}

float ets_Float3DMat::det() const
{
    // Three products along the falling diagonals minus three along the rising ones; for the rows (
    // 2, 1, 0 ), ( 0, 1, 3 ), ( 1, 0, 1 ) this is 2 + 3 = 5.
    return at[0][0] * at[1][1] * at[2][2] + at[0][1] * at[1][2] * at[2][0] + at[0][2] * at[1][0] * at[2][1] -
           at[0][0] * at[1][2] * at[2][1] - at[0][1] * at[1][0] * at[2][2] - at[0][2] * at[1][1] * at[2][0];
}

ets_Float3DMat ets_Float3DMat::inverse() const
{
    const float d = det();
    if( d == 0 )
        return {};
    ets_Float3DMat adjugate;
    for( int32 row = 0; row < 3; ++row )
        for( int32 column = 0; column < 3; ++column )
        {
            // Row and column change places here because the adjugate is transposed. Counting on
            // cyclically puts the sign of the cofactor into the order of the factors: row 0,
            // column 1 gives at[2][1] * at[0][2] - at[2][2] * at[0][1], with no separate minus.
            const int32 row1 = ( column + 1 ) % 3, row2 = ( column + 2 ) % 3;
            const int32 column1 = ( row + 1 ) % 3, column2 = ( row + 2 ) % 3;
            adjugate.at[row][column] = at[row1][column1] * at[row2][column2] - at[row1][column2] * at[row2][column1];
        }
    return adjugate *= 1 / d;
}

void ets_Float3DMat::normalizeDet()
{
    // Scaling by s multiplies the determinant by s cubed, so the factor is the inverse cube root:
    // a determinant of 8 gives 0.5. The logarithm needs the absolute value, and the sign of the
    // determinant stays.
    const float d = det();
    if( d != 0 )
        *this *= float( std::exp( std::log( std::fabs( double( d ) ) ) * -0.333333333333333 ) );
}

ets_Float3DMat& ets_Float3DMat::setRotationZ( double angleA )
{
    const float cosine = float( std::cos( angleA ) ), sine = float( std::sin( angleA ) );
    return *this = { cosine, -sine, 0, sine, cosine, 0, 0, 0, 1 };
}

ets_Float3DMat& ets_Float3DMat::setRotation( const ets_Float3DVec& vecA )
{
    *this = identity();
    const float angle = float( vecA.norm() );
    // Avoids dividing by a vanishing angle; written with a negation so that a NaN length also ends
    // at the identity.
    if( !( angle >= 1e-20 ) )
        return *this;
    // Applied to p, this matrix gives the cross product of vecA and p.
    const ets_Float3DMat cross( 0, -vecA.z, vecA.y, vecA.z, 0, -vecA.x, -vecA.y, vecA.x, 0 );
    *this += ets_float3DMatScale( cross, float( std::sin( double( angle ) ) / angle ) );
    // Rodrigues' formula. As cross is built from the vector at its full length, the sine term is
    // divided by the angle and this one by its square. For ( 0, 0, pi / 2 ) the point ( 1, 0, 0 )
    // gets ( 0, 1, 0 ) from the first and ( -1, 0, 0 ) from the second, ending at ( 0, 1, 0 ).
    return *this += ets_float3DMatScale( ets_float3DMatProduct( cross, cross ),
                                         float( ( 1 - std::cos( double( angle ) ) ) / ( angle * angle ) ) );
}

// Equals turning by -azimuthA about the third axis, tilting about the second and turning back by
// azimuthA, so the tilt adds no roll. The third column becomes ( s2 * c1, s2 * s1, c2 ), which the
// angle methods read back.
ets_Float3DMat& ets_Float3DMat::setTiltRotation( double azimuthA, double tiltA )
{
    const float s1 = float( std::sin( azimuthA ) ), c1 = float( std::cos( azimuthA ) );
    const float s2 = float( std::sin( tiltA ) ), c2 = float( std::cos( tiltA ) );
    const float shear = c2 * c1 * s1 - c1 * s1;
    return *this = {
               s1 * s1 + c1 * c1 * c2, shear, s2 * c1, shear, c1 * c1 + s1 * s1 * c2, s2 * s1, -s2 * c1, -s2 * s1, c2 };
}

float ets_Float3DMat::tiltAngle() const
{
    return float( ebs_arcCosine( column( 2 ).normalized().z ) );
}

float ets_Float3DMat::azimuthAngle() const
{
    // An almost upright axis points to no side, so the azimuth is set to 0 and the whole turn
    // counts as roll.
    if( tiltAngle() < 0.001 )
        return 0;
    ets_Float2DVec side = ets_xy( column( 2 ) );
    side.normalize();
    const auto angle = float( ebs_arcCosine( side.x ) );
    // The arc cosine covers only 0 to pi; the sign of y selects the other half.
    return side.y < 0 ? -angle : angle;
}

float ets_Float3DMat::rollAngle() const
{
    ets_Float3DMat upright;
    // The same azimuth with the opposite tilt is the inverse of the tilt, so the product leaves a
    // turn about the third axis.
    upright.setTiltRotation( azimuthAngle(), -tiltAngle() );
    upright = ets_float3DMatProduct( upright, *this );
    // For a pure turn, the first two columns add up to ( 1, 1 ) turned by the roll, so both
    // columns contribute to the angle.
    return ets_float2DVecAngle( { 1, 1 }, ets_xy( ets_float3DVecSum( upright.column( 0 ), upright.column( 1 ) ) ) );
}
