/*
 * Checks the matrix operations on small cases worked out by hand and on random matrices, where a
 * result is multiplied back and compared with what it came from. The helpers mat and identity
 * build operands and expected values. The fixture is set up with ets_initLibrary, and several
 * tests also look at the success flag or at the text of a raised error. Double matrices and the
 * affine map ets_FloatAlt are covered here too.
 */
#include "ets_DoubleMat.h"
#include "ets_FloatAlt.h"
#include "ets_FloatMat.h"
#include "ets_lib.h"
#include "ets_testing.h"

using ebs_testing::arrOf;
using ebs_testing::raised;
using ebs_testing::read;
using ets_testing::largestDifference;
using ets_testing::randomMat;

using ets_FloatMatTest = ebs_testing::Library<ets_initLibrary>;

static ets_FloatMat mat( std::initializer_list<std::initializer_list<float>> rowsA )
{
    ets_FloatMat mat;
    for( const auto& row : rowsA )
        mat.append( arrOf<ets_FloatVec>( row ) );
    return mat;
}

static ets_FloatMat identity( int32 sizeA )
{
    ets_FloatMat mat;
    mat.setIdentity( sizeA );
    return mat;
}

TEST_F( ets_FloatMatTest, Inverts )
{
    bool isSuccess = false;
    // The zero in the first place forces an exchange of rows. The matrix is its own inverse.
    EXPECT_TRUE( mat( { { 0, 1 }, { 1, 0 } } ).inverse( &isSuccess ) == mat( { { 0, 1 }, { 1, 0 } } ) );
    EXPECT_TRUE( isSuccess );
    // A tiny pivot is no failure here, unlike in the triangular inverse, which reports elements
    // below 1e-8.
    EXPECT_TRUE( mat( { { 1e-30f, 0 }, { 0, 1 } } ).inverse( &isSuccess ) == mat( { { 1e30f, 0 }, { 0, 1 } } ) );
    EXPECT_TRUE( isSuccess );
    for( const int32 size : { 1, 3, 8, 17, 40 } )
    {
        const ets_FloatMat source = randomMat( size, size );
        EXPECT_LT( largestDifference( ets_floatMatProduct( source, source.inverse() ), identity( size ) ), 1e-3 );
    }
}

TEST_F( ets_FloatMatTest, TellsOfSingularMatrices )
{
    bool isSuccess = true;
    const ets_FloatMat zeroColumn = mat( { { 1, 0, 2 }, { 3, 0, 4 }, { 5, 0, 7 } } );
    ets_FloatMat inverted = zeroColumn;
    inverted.invert( &isSuccess );
    EXPECT_FALSE( isSuccess );
    // A failed inversion must leave the matrix as it was.
    EXPECT_TRUE( inverted == zeroColumn );
    zeroColumn.solve( arrOf<ets_FloatVec>( { 1, 2, 3 } ), &isSuccess );
    EXPECT_FALSE( isSuccess );
    // An empty matrix counts as invertible. The flag is false before, so the call has to set it.
    ets_FloatMat().inverse( &isSuccess );
    EXPECT_TRUE( isSuccess );
}

TEST_F( ets_FloatMatTest, Solves )
{
    const ets_FloatMat source = randomMat( 9, 9 ), sides = randomMat( 2, 9 );
    const ets_FloatVec solution = source.solve( sides.column( 1 ) );
    EXPECT_TRUE( ets_floatMatVecProduct( source, solution ).nearlyEqual( sides.column( 1 ) ) );
    // A side solved alone must agree with the same side solved together with others.
    EXPECT_TRUE( solution.isEqual( source.solve( sides ).column( 1 ) ) );
}

TEST_F( ets_FloatMatTest, SolvesSymmetricSystems )
{
    // The sizes cover a block of four that is partly filled (1, 3), exactly filled (4), and
    // several blocks with and without a rest (6, 9, 40).
    for( const int32 size : { 1, 3, 4, 6, 9, 40 } )
        for( const bool isDefinite : { true, false } )
        {
            const ets_FloatMat root = randomMat( size, size ), sides = randomMat( size, 2 );
            // A matrix times its transpose is symmetric and has no negative eigenvalue; adding 1
            // to the diagonal makes it positive definite. With -100 in the last place the pivots
            // before it stay positive, so the factorization is to break in the last row and the
            // solver to fall back.
            ets_FloatMat mat = ets_floatMatProduct( root, root.transposed() );
            for( int32 i = 0; i < size; ++i )
                mat[i][i] += i + 1 == size && !isDefinite ? -100.0f : 1.0f;
            bool isSuccess = false;
            const ets_FloatMat solutions = mat.solveSymmetric( sides, &isSuccess );
            EXPECT_TRUE( isSuccess );
            // Sides and solutions are rows, so the solutions stand on the left of the product,
            // which is right because the matrix is symmetric.
            EXPECT_LT( largestDifference( ets_floatMatProduct( solutions, mat ), sides ), 1e-4 ) << size;
            // Where the solver succeeds by elimination, the factorization on its own must still
            // report failure.
            const ets_FloatMat factor = mat.cholesky( &isSuccess );
            EXPECT_EQ( isSuccess, isDefinite );
            if( !isDefinite )
                continue;
            EXPECT_LT( largestDifference( ets_floatMatProduct( factor, factor.transposed() ), mat ), 1e-4 );
        }
    bool isSuccess = true;
    // Symmetric and invertible, but with a zero first pivot: the fallback has to solve it.
    mat( { { 0, 1 }, { 1, 0 } } ).solveSymmetric( mat( { { 2, 3 } } ), &isSuccess );
    EXPECT_TRUE( isSuccess );
    // Singular: the second pivot is 1 - 1 * 1 = 0, and elimination fails as well.
    mat( { { 1, 1 }, { 1, 1 } } ).solveSymmetric( mat( { { 2, 3 } } ), &isSuccess );
    EXPECT_FALSE( isSuccess );
}

TEST_F( ets_FloatMatTest, FactorsAndInvertsTriangles )
{
    bool isSuccess = false;
    // The first pivot is sqrt( 4 ) = 2, the element beside it 2 / 2 = 1, and the second pivot
    // sqrt( 3 - 1 * 1 ) = sqrt( 2 ).
    const ets_FloatMat lower = mat( { { 4, 2 }, { 2, 3 } } ).cholesky( &isSuccess );
    EXPECT_TRUE( lower == mat( { { 2, 0 }, { 1, std::sqrt( 2.0f ) } } ) );
    EXPECT_TRUE( isSuccess );
    mat( { { 0, 0 }, { 0, 1 } } ).cholesky( &isSuccess );
    EXPECT_FALSE( isSuccess );

    const ets_FloatMat triangle = mat( { { 2, 0, 0 }, { 1, 4, 0 }, { 3, 5, 8 } } );
    EXPECT_LT( largestDifference( ets_floatMatProduct( triangle, ets_invertLowerTriangular( triangle, &isSuccess ) ),
                                  identity( 3 ) ),
               1e-6 );
    EXPECT_TRUE( isSuccess );
    const ets_FloatMat upper = triangle.transposed();
    EXPECT_LT( largestDifference( ets_floatMatProduct( upper, ets_invertUpperTriangular( upper ) ), identity( 3 ) ),
               1e-6 );
    const ets_FloatVec side = arrOf<ets_FloatVec>( { 1, 2, 3 } );
    EXPECT_TRUE( ets_floatMatVecProduct( upper, ets_solveUpperTriangular( upper, side ) ).nearlyEqual( side ) );
    // Below the limit of 1e-8, so it reports failure, yet the reciprocal is still computed.
    EXPECT_FLOAT_EQ( ets_invertLowerTriangular( mat( { { 1e-9f } } ), &isSuccess )[0][0], 1e9f );
    EXPECT_FALSE( isSuccess );
}

TEST_F( ets_FloatMatTest, ReflectsColumnsToZero )
{
    const ets_FloatMat source = mat( { { 1, 2 }, { 3, 4 }, { 4, 5 } } );
    ets_FloatMat reflected = source, v, w;
    // From row 1 down, column 0 is (3, 4) with length 5. It becomes (-5, 0), the sign being
    // opposite to that of the 3.
    ets_householderZeroRowLeftOf( reflected, 0, 1, v, w );
    EXPECT_NEAR( reflected[1][0], -5, 1e-5 );
    EXPECT_NEAR( reflected[2][0], 0, 1e-5 );
    // A reflection keeps the length of every column, here 4 + 16 + 25 = 45.
    EXPECT_NEAR( reflected.column( 1 ).sqrNorm(), source.column( 1 ).sqrNorm(), 1e-4 );
    // Rows above the given one are not touched, so the value is exact.
    EXPECT_EQ( reflected[0][1], 2 );
    // A row equal to the height is allowed and does nothing; one more raises.
    ets_householderZeroRowLeftOf( reflected, 0, 3, v, w );
    EXPECT_NE( raised( [&] { ets_householderZeroRowLeftOf( reflected, 0, 4, v, w ); } ).find( "index out of bounds" ),
               std::string::npos );
}

TEST_F( ets_FloatMatTest, MultipliesByRows )
{
    const ets_FloatMat source = mat( { { 1, 2, 3 }, { 4, 5, 6 } } );
    EXPECT_TRUE( ets_floatMatProduct( source, source.transposed() ) == mat( { { 14, 32 }, { 32, 77 } } ) );
    ets_FloatVec vec = arrOf<ets_FloatVec>( { 1, 0, -1 } );
    // Input and output are the same vector, which shrinks from 3 to 2 elements: 1 - 3 = -2 and 4 -
    // 6 = -2. That makes it too short for the second call, which must raise.
    source.map( vec, vec );
    EXPECT_TRUE( vec.isEqual( arrOf<ets_FloatVec>( { -2, -2 } ) ) );
    EXPECT_NE( raised( [&] { source.map( vec, vec ); } ).find( "vecA.size() (2) < matA.width() (3)" ),
               std::string::npos );
}

TEST_F( ets_FloatMatTest, ReadsRowsAlone )
{
    ets_FloatMat floats;
    // The text begins with the size instead of the class name, which leads to the reading of rows
    // alone.
    read( floats, "size = 1 ( ets_FloatVec size = 2 ( 1, 2 ) )" );
    EXPECT_TRUE( floats == mat( { { 1, 2 } } ) );
    ets_DoubleMat doubles;
    read( doubles, "size = 1 ( ets_DoubleVec size = 2 ( 1, 2 ) )" );
    EXPECT_TRUE( ets_FloatMat( doubles ) == floats );
    EXPECT_NE(
        raised( [&] { read( floats, "size = 2 ( ets_FloatVec size = 1 ( 1 ), ets_FloatVec size = 2 ( 1, 2 ) )" ); } )
            .find( "equally long" ),
        std::string::npos );
}

TEST_F( ets_FloatMatTest, InvertsInDouble )
{
    bool isSuccess = false;
    ets_DoubleMat mat;
    mat.size( 2, 2 );
    mat[0] = arrOf<ets_DoubleVec>( { 2, 1 } );
    mat[1] = arrOf<ets_DoubleVec>( { 1, 1 } );
    // The matrix is symmetric, so its first row is also its first column, and the inverse must
    // turn it into (1, 0).
    const ets_DoubleVec column = ets_doubleMatVecProduct( mat.inverse( &isSuccess ), mat[0] );
    EXPECT_TRUE( isSuccess );
    EXPECT_DOUBLE_EQ( column[0], 1 );
    EXPECT_NEAR( column[1], 0, 1e-15 );
    // Twice the first row, so the matrix is singular.
    mat[1] = arrOf<ets_DoubleVec>( { 4, 2 } );
    mat.inverse( &isSuccess );
    EXPECT_FALSE( isSuccess );
}

TEST_F( ets_FloatMatTest, MapsWithAnOffset )
{
    ets_FloatAlt alt;
    alt.mat = mat( { { 1, 0, 2 }, { 0, 3, 0 } } );
    const ets_FloatVec vec = arrOf<ets_FloatVec>( { 1, 2, 3 } );
    // The offset is still empty and counts as zero: 1 * 1 + 2 * 3 = 7 and 3 * 2 = 6.
    EXPECT_TRUE( alt.ets_VectorMap::map( vec ).isEqual( arrOf<ets_FloatVec>( { 7, 6 } ) ) );
    alt.vec = arrOf<ets_FloatVec>( { 10, 20 } );
    EXPECT_TRUE( alt.ets_VectorMap::map( vec ).isEqual( arrOf<ets_FloatVec>( { 17, 26 } ) ) );
    // Three offsets do not fit two products.
    alt.vec = vec;
    EXPECT_NE( raised( [&] { alt.ets_VectorMap::map( vec ); } ).find( "floatVecA.sizeE (2) != sizeE (3)" ),
               std::string::npos );
}
