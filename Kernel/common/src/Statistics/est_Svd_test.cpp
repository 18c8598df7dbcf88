/*
 * Checks the singular value decomposition by multiplying it back together, over many shapes,
 * scales and awkward spectra. Most tests pass their matrices to expectDecomposed, which needs no
 * known answer. The remaining ones compare the order, the selection and the zeros with matrices
 * whose values are plain to see.
 */
#include "est_InverseIteration.h"
#include "est_lib.h"
#include "est_Svd.h"
#include "ets_testing.h"

using ebs_testing::arrOf;
using ets_testing::largestDifference;
using ets_testing::randomMat;

using est_SvdTest = ebs_testing::Library<est_initLibrary>;

static ets_FloatMat diagonal( std::initializer_list<float> elementsA )
{
    ets_FloatMat mat( int32( elementsA.size() ), int32( elementsA.size() ) );
    mat.fill( 0 );
    int32 i = 0;
    for( const float element : elementsA )
    {
        mat[i][i] = element;
        ++i;
    }
    return mat;
}

static ets_FloatMat matOf( std::initializer_list<ets_testing::Values> rowsA )
{
    ets_FloatMat mat;
    for( const ets_testing::Values& row : rowsA )
        mat.append( ets_testing::vecOf( row ) );
    return mat;
}

// The tolerance is an absolute difference between elements, so a caller with large or tiny
// elements has to scale it.
static void expectDecomposed( const ets_FloatMat& aA, float toleranceA )
{
    ets_FloatMat u, v, identity;
    ebs_FloatArr d;
    est_svd( aA, u, d, v );
    // Neighbours may be out of order by a ten-thousandth, since nearly equal values can swap
    // through rounding.
    for( int32 i = 1; i < d.size(); ++i )
        EXPECT_GE( d[i - 1] * 1.0001f, d[i] );
    ets_FloatMat scaled = u;
    for( ets_FloatVec& row : scaled )
        for( int32 i = 0; i < d.size(); ++i )
            row[i] *= d[i];
    EXPECT_LT( largestDifference( ets_floatMatProduct( scaled, v.transposed() ), aA ), toleranceA );
    // Columns of u have length 1 where the singular value is positive and 0 where it is zero, so u
    // need not be fully orthogonal. For v the full identity is expected.
    ets_FloatMat lengths( d.size(), d.size() );
    lengths.fill( 0 );
    for( int32 i = 0; i < d.size(); ++i )
        lengths[i][i] = d[i] > 0;
    EXPECT_LT( largestDifference( ets_floatMatProduct( u.transposed(), u ), lengths ), 1e-4 );
    identity.setIdentity( aA.width() );
    EXPECT_LT( largestDifference( ets_floatMatProduct( v.transposed(), v ), identity ), 1e-4 );
}

TEST_F( est_SvdTest, Decomposes )
{
    // Widths up to 4 start from the identity and the larger ones from near eigenvectors, so both
    // ways are taken. Where the height is less than the width, some singular values must be 0.
    for( const int32 width : { 1, 2, 3, 7, 40 } )
        for( const int32 height : { 1, 3, 7, 60 } )
            expectDecomposed( randomMat( width, height ), 1e-4f );
    for( int32 i = 1; i < 200; ++i )
        expectDecomposed( randomMat( 3, 3, i / 200.0 ), 1e-4f );
    // The columns shrink down to a thousandth, and the tight tolerance shows whether the small
    // values survive beside the large one.
    expectDecomposed( ets_floatMatProduct( randomMat( 3, 5 ), diagonal( { 1, 0.03f, 0.001f } ) ), 1e-6f );
}

TEST_F( est_SvdTest, DecomposesWhereValuesRepeat )
{
    // Equal values leave the choice of their vectors open, and zeros leave columns of u empty. The
    // product of the two random matrices is 8 by 8 but has a rank of at most 2, so at least six
    // values are 0.
    for( const ets_FloatMat& mat :
         { diagonal( { 0, 0, 0 } ), diagonal( { 2, 2, 2 } ), diagonal( { 2, 0, 2 } ), diagonal( { 1, 0, 1, 1 } ),
           diagonal( { 1, 3, 1, 0, 3, 0 } ), ets_floatMatProduct( randomMat( 2, 8 ), randomMat( 8, 2 ) ),
           matOf( { { 0, 0, 0 }, { -2, -1, 2 }, { 2, -1, 2 } } ), // falls apart into two blocks
           matOf( { { 0, 1, 2 }, { 0, 0, 0 }, { 0, -2, 1 } } ),
           matOf( { { 2, 0, 1, 0, 1, 0, -2, -1, -1 }, { 2, 1, 1, -1, 0, -1, 0, -1, -1 } } ) } )
        expectDecomposed( mat, 1e-4f );
}

TEST_F( est_SvdTest, DecomposesWhereValuesAreClose )
{
    for( int32 i = 1; i <= 10; ++i )
    {
        ets_FloatMat u, v;
        ebs_FloatArr d;
        est_svd( randomMat( 10, 10, i / 400.0 ), u, d, v );
        // The columns of u are orthonormal, so scaling them gives singular values from 1 to
        // 1.00027, close together but not equal.
        for( int32 column = 0; column < 10; ++column )
            u.setColumn( column, ets_floatVecScaled( u.column( column ), 1 + 3e-5f * float( column ) ) );
        expectDecomposed( u, 1e-5f );
    }
}

TEST_F( est_SvdTest, DecomposesAnySize )
{
    for( const float factor : { 1e-6f, 1e5f, 1e15f } )
        for( int32 i = 1; i < 20; ++i )
            expectDecomposed( ets_floatMatScaled( randomMat( 3, 3, i / 20.0 ), factor ), factor * 1e-5f );
}

TEST_F( est_SvdTest, OrdersSingularValues )
{
    ets_FloatMat u, v;
    ebs_FloatArr d;
    est_svd( diagonal( { 1, 3, 2 } ), u, d, v );
    EXPECT_TRUE( d.nearlyEqual( arrOf<ebs_FloatArr>( { 3, 2, 1 } ) ) );
    // The largest value, 3, stands at index 1, so the first column of v points along the second
    // axis. Its sign is free.
    EXPECT_NEAR( std::fabs( v[1][0] ), 1, 1e-5 );

    // Two rows give a rank of at most 2, so the third value and its column in u are 0.
    est_svd( randomMat( 3, 2 ), u, d, v ); // lower than wide
    EXPECT_EQ( d[2], 0 );
    EXPECT_EQ( u[0][2], 0 );
    EXPECT_EQ( u[1][2], 0 );
}

TEST_F( est_SvdTest, SelectsEigenvalues )
{
    ebs_FloatArr values;
    ets_FloatMat vectors, mat = diagonal( { 4, -1, 2, 7 } );
    est_symmetricEigen( mat, values, vectors, 0, -1, 0 );
    // The values are 7, 4, 2 and -1; the negative one becomes 0 and stays last.
    EXPECT_EQ( values[3], 0 );
    // The call before left its tridiagonal form in the matrix, so it is filled anew each time.
    mat = diagonal( { 4, 1, 2, 7 } );
    // Skipping one leaves out the 7, and the first row of the vectors then belongs to the 4 at
    // index 0.
    est_symmetricEigen( mat, values, vectors, 1, -1, 0 );
    EXPECT_TRUE( values.nearlyEqual( arrOf<ebs_FloatArr>( { 4, 2, 1 } ) ) );
    EXPECT_EQ( vectors.height(), 3 );
    EXPECT_NEAR( std::fabs( vectors[0][0] ), 1, 1e-5 );
    mat = diagonal( { 4, 1, 2, 7 } );
    est_symmetricEigen( mat, values, vectors, 0, 2, 0 );
    EXPECT_TRUE( values.nearlyEqual( arrOf<ebs_FloatArr>( { 7, 4 } ) ) );
}

TEST( est_nonZero, KeepsItsDistance )
{
    // Numbers nearer to zero than 1e-20 are moved out to that distance and keep their sign, while
    // 0 itself goes to the negative side.
    EXPECT_EQ( est_nonZero( 0 ), -1e-20f );
    EXPECT_EQ( est_nonZero( 5e-21f ), 1e-20f );
    EXPECT_EQ( est_nonZero( -5e-21f ), -1e-20f );
    EXPECT_EQ( est_nonZero( 2 ), 2 );
}
