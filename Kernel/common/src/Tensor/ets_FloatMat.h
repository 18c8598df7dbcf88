#pragma once

#include "ets_FloatVecArr.h"

class ets_CompactMat;
class ets_DoubleMat;
class ets_SparseMat;

// A matrix of any size; its rows are the vectors of the array and equally long. Sizes are told as width and height.
// Whoever calls provides operands of sizes that fit.
class ets_FloatMat : public ets_FloatVecArr
{
    K_OBJECT( ets_FloatMat, ets_FloatVecArr )
    ets_FloatMat() = default;
    ets_FloatMat( int32 widthA, int32 heightA ) { size( widthA, heightA ); }
    explicit ets_FloatMat( const ebs_Object& objectA ) { *this = objectA; }
    void fields( ebs_Fields& f ) override;
    esm_InStream& read( esm_InStream& inA ) override; // also the rows alone, without identity and version

    using ert_TmplArr<ets_FloatVec>::size;
    void import( const ets_SparseMat& matA );
    void import( const ets_CompactMat& matA );
    void import( const ets_DoubleMat& matA );
    void size( int32 widthA, int32 heightA ); // the elements are not initialised
    int32 width() const { return size() ? ( *this )[0].size() : 0; }
    int32 height() const { return size(); }
    void fill( float valueA );
    void setIdentity( int32 sizeA );
    ets_FloatVec column( int32 indexA ) const;
    void setColumn( int32 indexA, const ets_FloatVec& columnA );
    ets_FloatMat transposed() const;

    using ets_FloatVecArr::operator==;
    bool operator==( const ets_FloatMat& matA ) const { return ets_FloatVecArr::operator==( matA ); }

    using ets_FloatVecArr::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

    // These tell their success, if asked. A pivot may be as small as it likes, but not zero.
    ets_FloatMat inverse( bool* successA = nullptr ) const;
    void invert( bool* successA = nullptr ); // a singular matrix stays
    ets_FloatVec solve( const ets_FloatVec& bA, bool* successA = nullptr ) const;
    ets_FloatMat solve( const ets_FloatMat& columnsA, bool* successA = nullptr ) const; // for many sides at once
    ets_FloatMat cholesky( bool* successA = nullptr ) const; // the lower factor, from the upper triangle
    // For a symmetric matrix, several times as fast if it is positive definite. The sides are rows here.
    ets_FloatMat solveSymmetric( ets_FloatMat sidesA, bool* successA = nullptr ) const;

protected:
    bool convert( const ebs_Object& objectA );
};

// The first elements of the first rows, each summed up with those of the vector: a part of the product.
void ets_rowProducts( const ert_TmplArr<ets_FloatVec>& rowsA, int32 widthA, int32 heightA, const float* vecA,
                      float* productsA );
ets_FloatVec ets_floatMatVecProduct( const ets_FloatMat& matA, const ets_FloatVec& vecA );
ets_FloatMat ets_floatMatProduct( const ets_FloatMat& mat1A, const ets_FloatMat& mat2A );
ets_FloatMat ets_floatMatSum( ets_FloatMat mat1A, const ets_FloatMat& mat2A );
ets_FloatMat ets_floatMatDiff( ets_FloatMat mat1A, const ets_FloatMat& mat2A );
ets_FloatMat ets_floatMatScaled( ets_FloatMat matA, float factorA );

// The inverse of a triangular matrix. It fails, but goes on, when an element of the diagonal is below 1e-8.
ets_FloatMat ets_invertLowerTriangular( const ets_FloatMat& matA, bool* successA = nullptr );
ets_FloatMat ets_invertUpperTriangular( const ets_FloatMat& matA, bool* successA = nullptr );
ets_FloatVec ets_solveUpperTriangular( const ets_FloatMat& matA, const ets_FloatVec& bA );

// Reflects the matrix so that the column becomes zero below the row. The last two hold what is computed on the way.
void ets_householderZeroRowLeftOf( ets_FloatMat& matA, int32 columnA, int32 rowA, ets_FloatMat& vA, ets_FloatMat& wA );
