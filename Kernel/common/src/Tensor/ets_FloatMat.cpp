/*
 * Does the arithmetic of dense float matrices kept as rows: conversion, products, general and
 * symmetric solving, triangular inverses and a Householder reflection. Products go through
 * ets_rowProducts, which hands rows to the dot products in groups, so a matrix product is first
 * built as its transpose. General systems run through ets_Elimination with the sides appended to
 * the matrix. Symmetric ones are tried on Triangle, a padded copy of the upper half, and fall back
 * to elimination when that does not factorize. Solvers return a result even when they fail, so a
 * caller who must know has to pass the bool.
 */
#include "ets_FloatMat.h"

#include "ebs_DotProduct.h"
#include "ets_CompactVec.h"
#include "ets_DoubleMat.h"
#include "ets_Elimination.h"
#include "ets_Rows.h"
#include "ets_SparseMat.h"

void ets_FloatMat::fields( ebs_Fields& f )
{
    ets_FloatVecArr::fields( f );
    // Needs the rows in place, so it comes last. width() looks at row 0 alone, and the other
    // methods rely on equal lengths.
    ets_checkRows( f, *this );
}

esm_InStream& ets_FloatMat::read( esm_InStream& inA )
{
    return record().isNext( inA ) ? ets_FloatVecArr::read( inA ) : ets_readRows( inA, *this );
}

void ets_FloatMat::import( const ets_SparseMat& matA )
{
    matA.toFloatMat( *this );
}
void ets_FloatMat::import( const ets_CompactMat& matA )
{
    ets_SparseMat sparse;
    sparse.import( matA );
    import( sparse );
}
void ets_FloatMat::import( const ets_DoubleMat& matA )
{
    size( matA.size() );
    for( int32 row = 0; row < size(); ++row )
        static_cast<ebs_FloatArr&>( ( *this )[row] ).import( matA[row] );
}
bool ets_FloatMat::convert( const ebs_Object& objectA )
{
    return ebs_import<ets_SparseMat, ets_CompactMat, ets_DoubleMat>( *this, objectA );
}

void ets_FloatMat::size( int32 widthA, int32 heightA )
{
    ets_sizeRows( *this, widthA, heightA );
}
void ets_FloatMat::setIdentity( int32 sizeA )
{
    ets_setIdentity( *this, sizeA );
}
void ets_FloatMat::fill( float valueA )
{
    for( ets_FloatVec& row : *this )
        row.fill( valueA );
}

ets_FloatVec ets_FloatMat::column( int32 indexA ) const
{
    ets_FloatVec column;
    column.size( height() );
    for( int32 row = 0; row < height(); ++row )
        column[row] = ( *this )[row][indexA];
    return column;
}

void ets_FloatMat::setColumn( int32 indexA, const ets_FloatVec& columnA )
{
    for( int32 row = 0; row < height(); ++row )
        ( *this )[row][indexA] = columnA[row];
}

ets_FloatMat ets_FloatMat::transposed() const
{
    // Width and height swap: 3 wide and 2 high becomes 2 wide and 3 high, and row 0 becomes column
    // 0.
    ets_FloatMat mat( height(), width() );
    for( int32 row = 0; row < height(); ++row )
        mat.setColumn( row, ( *this )[row] );
    return mat;
}

void ets_rowProducts( const ert_TmplArr<ets_FloatVec>& rowsA, int32 widthA, int32 heightA, const float* vecA,
                      float* productsA )
{
    constexpr int32 most = 64;
    const float* rows[most];
    // The row pointers sit in a fixed array on the stack, so the rows go in groups: 150 rows make
    // groups of 64, 64 and 22. productsA must not overlap vecA, since later groups still read the
    // vector after earlier ones have written.
    for( int32 first = 0; first < heightA; first += most )
    {
        const int32 count = std::min( most, heightA - first );
        for( int32 i = 0; i < count; ++i )
            rows[i] = rowsA[first + i].data();
        ebs_dotProducts( rows, count, vecA, widthA, productsA + first );
    }
}

void ets_FloatMat::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    // The product is complete before it is assigned, so both arguments may be the same vector,
    // even if its length changes.
    outVecA = ets_floatMatVecProduct( *this, inVecA );
}

ets_FloatVec ets_floatMatVecProduct( const ets_FloatMat& matA, const ets_FloatVec& vecA )
{
    ets_checkVector( "ets_FloatVec ets_floatMatVecProduct( const ets_FloatMat& matA, const ets_FloatVec& vecA )", matA,
                     vecA );
    ets_FloatVec products;
    products.size( matA.height() );
    ets_rowProducts( matA, matA.width(), matA.height(), vecA.data(), products.data() );
    return products;
}

ets_FloatMat ets_floatMatProduct( const ets_FloatMat& mat1A, const ets_FloatMat& mat2A )
{
    // Row i of this matrix is column i of the product, which lets ets_rowProducts write it in one
    // piece. column() copies because the elements of a column are not adjacent in memory.
    ets_FloatMat transposed( mat1A.height(), mat2A.width() );
    for( int32 column = 0; column < mat2A.width(); ++column )
        ets_rowProducts( mat1A, mat1A.width(), mat1A.height(), mat2A.column( column ).data(),
                         transposed[column].data() );
    return transposed.transposed();
}

// The first operand is taken by value: it is the working copy and the result, and the caller's
// matrix stays. The second needs at least as many rows.
ets_FloatMat ets_floatMatSum( ets_FloatMat mat1A, const ets_FloatMat& mat2A )
{
    for( int32 row = 0; row < mat1A.height(); ++row )
        mat1A[row] += mat2A[row];
    return mat1A;
}
ets_FloatMat ets_floatMatDiff( ets_FloatMat mat1A, const ets_FloatMat& mat2A )
{
    for( int32 row = 0; row < mat1A.height(); ++row )
        mat1A[row] -= mat2A[row];
    return mat1A;
}
ets_FloatMat ets_floatMatScaled( ets_FloatMat matA, float factorA )
{
    for( ets_FloatVec& row : matA )
        row *= factorA;
    return matA;
}

ets_FloatMat ets_FloatMat::inverse( bool* successA ) const
{
    return ets_inverse( *this, successA );
}

void ets_FloatMat::invert( bool* successA )
{
    // A local flag is needed because successA may be null, and the result decides whether the
    // matrix is replaced.
    bool isSuccess = false;
    const ets_FloatMat inverted = inverse( &isSuccess );
    if( isSuccess )
        *this = inverted;
    ets_tell( successA, isSuccess );
}

ets_FloatMat ets_FloatMat::solve( const ets_FloatMat& columnsA, bool* successA ) const
{
    const int32 size = height();
    // Holds the matrix on the left and the sides on the right, so that the row operations reach
    // both. With a size of 9 and 2 sides it is 11 wide and 9 high.
    ets_FloatMat mat( size + columnsA.width(), size );
    for( int32 row = 0; row < size; ++row )
    {
        // copy_n returns the place behind the last element written, which is where the sides
        // begin.
        float* const sides = std::copy_n( ( *this )[row].begin(), size, mat[row].begin() );
        std::copy( columnsA[row].begin(), columnsA[row].end(), sides );
    }
    ets_tell( successA, ets_Elimination( mat ).run() );
    // Elimination leaves the solutions where the sides were, from column size onward.
    ets_FloatMat solutions( columnsA.width(), size );
    for( int32 row = 0; row < size; ++row )
        std::copy( mat[row].begin() + size, mat[row].end(), solutions[row].begin() );
    return solutions;
}

ets_FloatVec ets_FloatMat::solve( const ets_FloatVec& bA, bool* successA ) const
{
    ets_FloatMat side( 1, height() );
    side.setColumn( 0, bA );
    return solve( side, successA ).column( 0 );
}

namespace
{

// The upper triangle of a symmetric matrix. It becomes a factor: the product with its transpose on the left is the
// matrix. Rows begin and end at multiples of four, so that loops over them leave no rest.
class Triangle
{
public:
    explicit Triangle( const ets_FloatMat& matA ) : sizeE( matA.height() ), widthE( ( sizeE + 3 ) & ~3 )
    {
        // Four rows share one start column, so the storage shrinks in steps. For sizeE = 6, widthE
        // is 8: rows 0 to 3 take 8 elements each and rows 4 to 7 take 4 each, 48 = 8 * 12 / 2.
        elementsE.size( widthE * ( widthE + 4 ) / 2 );
        // The padding must be zero, because takeOutOfTwo reads and writes it along with the real
        // elements.
        std::fill( elementsE.begin(), elementsE.end(), 0.0f );
        rowsE.size( widthE );
        float* next = elementsE.data();
        for( int32 i = 0; i < widthE; ++i )
        {
            // Shifted back by the start column, so that rowsE[i][k] is column k. Columns before i
            // & ~3 do not belong to the row and must not be touched.
            rowsE[i] = next - ( i & ~3 );
            next = rowsE[i] + widthE;
            if( i < sizeE )
                std::copy( matA[i].begin() + i, matA[i].end(), rowsE[i] + i );
        }
    }

    const float* row( int32 indexA ) const { return rowsE[indexA]; }

    // Finishes four rows at a time and takes them out of those below. False when the matrix is not positive definite.
    bool factorize()
    {
        // A failure does not stop the loop; it is only remembered, and the elements after it may
        // be infinite or not a number.
        bool isSuccess = true;
        for( int32 first = 0; first < sizeE; first += 4 )
        {
            const int32 end = std::min( first + 4, sizeE );
            // Blocks above have already been taken out of these rows, so finish() has to deal with
            // the rows of its own block alone.
            for( int32 i = first; i < end; ++i )
                isSuccess &= finish( i, first );
            // Runs only if rows are left below, and then the block has its full four rows. With an
            // odd sizeE the last i + 1 is a padding row, which exists because widthE is a multiple
            // of four.
            for( int32 i = end; i < sizeE; i += 2 )
                takeOutOfTwo( first, i, rowsE[i], rowsE[i + 1] );
        }
        return isSuccess;
    }

    void solve( float* sideA ) const
    {
        // Forward through the transposed factor, then backward through the factor. For the matrix
        // (4, 2), (2, 3) the factor is (2, 1), (0, sqrt 2); the side (2, 3) becomes (1, sqrt 2)
        // and then (0, 1).
        for( int32 i = 0; i < sizeE; ++i )
        {
            sideA[i] /= row( i )[i];
            takeOut( row( i ), sideA[i], sideA, i + 1 );
        }
        for( int32 i = sizeE - 1; i >= 0; --i )
        {
            const int32 next = i + 1;
            sideA[i] -= ebs_dotProduct( row( i ) + next, sideA + next, sizeE - next );
            sideA[i] /= row( i )[i];
        }
    }

private:
    bool finish( int32 indexA, int32 firstA )
    {
        float* const elements = rowsE[indexA];
        for( int32 i = firstA; i < indexA; ++i )
            takeOut( row( i ), row( i )[indexA], elements, indexA );
        const float pivot = std::sqrt( elements[indexA] );
        // The last pivot has to be positive but may be below 1e-8, as no elements follow that its
        // reciprocal would scale.
        const bool isSuccess = elements[indexA] > 0 && ( pivot >= 1e-8 || indexA + 1 == sizeE );
        const float factor = 1 / pivot;
        elements[indexA] = pivot;
        for( int32 i = indexA + 1; i < sizeE; ++i )
            elements[i] *= factor;
        return isSuccess;
    }

    void takeOut( const float* __restrict rowA, float shareA, float* __restrict elementsA, int32 beginA ) const
    {
        for( int32 i = beginA; i < sizeE; ++i )
            elementsA[i] -= shareA * rowA[i];
    }

    // Not inlined: then all compilers believe that the rows are apart.
    __attribute__( ( noinline ) ) void takeOutOfTwo( int32 firstA, int32 indexA, float* __restrict row1A,
                                                     float* __restrict row2A ) const
    {
        const float *const a = row( firstA ), *const b = row( firstA + 1 );
        const float *const c = row( firstA + 2 ), *const d = row( firstA + 3 );
        const float a1 = a[indexA], b1 = b[indexA], c1 = c[indexA], d1 = d[indexA];
        const float a2 = a[indexA + 1], b2 = b[indexA + 1], c2 = c[indexA + 1], d2 = d[indexA + 1];
        // Starts at the beginning of the block of four, so it also changes elements left of the
        // diagonal. They lie within the row's storage and are not read later.
        for( int32 i = indexA & ~3; i < widthE; ++i )
        {
            row1A[i] -= a1 * a[i] + b1 * b[i] + c1 * c[i] + d1 * d[i];
            row2A[i] -= a2 * a[i] + b2 * b[i] + c2 * c[i] + d2 * d[i];
        }
    }

    const int32 sizeE;
    const int32 widthE;
    ert_TmplArr<float> elementsE;
    ert_TmplArr<float*> rowsE;
};

} // namespace

ets_FloatMat ets_FloatMat::cholesky( bool* successA ) const
{
    Triangle triangle( *this );
    ets_tell( successA, triangle.factorize() );
    ets_FloatMat factor( width(), height() );
    factor.fill( 0 );
    // The triangle holds the factor by rows above the diagonal, so reading it with swapped indices
    // gives the lower one.
    for( int32 column = 0; column < height(); ++column )
        for( int32 row = column; row < height(); ++row )
            factor[row][column] = triangle.row( column )[row];
    return factor;
}

ets_FloatMat ets_FloatMat::solveSymmetric( ets_FloatMat sidesA, bool* successA ) const
{
    Triangle triangle( *this );
    // Triangle worked on a copy and the sides are still unchanged, so elimination can start
    // afresh. It wants sides as columns, hence the two transpositions.
    if( !triangle.factorize() )
        return solve( sidesA.transposed(), successA ).transposed();
    for( ets_FloatVec& side : sidesA )
        triangle.solve( side.data() );
    ets_tell( successA, true );
    return sidesA;
}

// Works down the rows, each built from the finished rows of the inverse above it. For rows (2, 0)
// and (1, 4) the diagonal becomes 0.5 and 0.25, and the element below is -0.25 * (0.5 * 1) =
// -0.125. Elements above the diagonal of matA are not read.
ets_FloatMat ets_invertLowerTriangular( const ets_FloatMat& matA, bool* successA )
{
    ets_FloatMat inverse( matA.width(), matA.height() );
    inverse.fill( 0 );
    bool isSuccess = true;
    for( int32 i = 0; i < matA.height(); ++i )
    {
        isSuccess &= std::fabs( matA[i][i] ) >= 1e-8;
        inverse[i][i] = 1 / matA[i][i];
        for( int32 j = i - 1; j >= 0; --j )
        {
            float sum = 0;
            for( int32 k = j; k < i; ++k )
                sum += inverse[k][j] * matA[i][k];
            inverse[i][j] = -inverse[i][i] * sum;
        }
    }
    ets_tell( successA, isSuccess );
    return inverse;
}

ets_FloatMat ets_invertUpperTriangular( const ets_FloatMat& matA, bool* successA )
{
    // The inverse of the transpose is the transpose of the inverse, so the lower case serves for
    // both.
    return ets_invertLowerTriangular( matA.transposed(), successA ).transposed();
}

ets_FloatVec ets_solveUpperTriangular( const ets_FloatMat& matA, const ets_FloatVec& bA )
{
    // The copy provides the size; its elements are replaced from the last one up, so solution[k]
    // is final when a row above needs it. The diagonal is not checked for zero.
    ets_FloatVec solution( bA );
    for( int32 i = matA.height() - 1; i >= 0; --i )
    {
        float sum = 0;
        for( int32 k = i + 1; k < matA.width(); ++k )
            sum += matA[i][k] * solution[k];
        solution[i] = ( bA[i] - sum ) / matA[i][i];
    }
    return solution;
}

void ets_householderZeroRowLeftOf( ets_FloatMat& matA, int32 columnA, int32 rowA, ets_FloatMat& vA, ets_FloatMat& wA )
{
    const int32 height = matA.height(), width = matA.width();
    if( rowA > height || columnA >= width )
        ert_raiseRangeError( "ets_householderZeroRowLeftOf( ) : index out of bounds" );

    float sqrLength = 0;
    for( int32 i = rowA; i < height; ++i )
        sqrLength += matA[i][columnA] * matA[i][columnA];
    // Nothing to reflect, also when rowA equals the height. vA and wA then keep what they held
    // before.
    if( sqrLength == 0 )
        return;

    ets_FloatVec normal;
    normal.size( height );
    normal.fill( 0 );
    for( int32 i = rowA; i < height; ++i )
        normal[i] = matA[i][columnA];
    // The length gets the sign of the element, so that the two add up instead of cancelling. The
    // column (3, 4) has length 5 and gives the normal (8, 4); the element at rowA ends up as -5.
    normal[rowA] += normal[rowA] > 0 ? std::sqrt( sqrLength ) : -std::sqrt( sqrLength );
    const float halfSqrNorm = 0.5f * normal.sqrNorm();

    // wA is the unscaled normal times the matrix and must be complete before the matrix changes.
    wA.size( width, 1 );
    wA.fill( 0 );
    for( int32 i = rowA; i < height; ++i )
        for( int32 j = 0; j < width; ++j )
            wA[0][j] += matA[i][j] * normal[i];
    // The factor 2 / sqrNorm goes into the normal alone, so that matA loses exactly vA times wA.
    // For (8, 4) it is 1 / 40, wA is 40 in that column, and 3 - 0.2 * 40 = -5.
    normal *= 1 / halfSqrNorm;
    for( int32 i = rowA; i < height; ++i )
        for( int32 j = 0; j < width; ++j )
            matA[i][j] -= normal[i] * wA[0][j];
    vA.size( 1, height );
    vA.setColumn( 0, normal );
}
