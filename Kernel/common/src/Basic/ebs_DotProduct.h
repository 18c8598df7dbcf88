#pragma once

#include "ert_TmplArr.h"

#include <array>

// The sum of the products. Integer sums wrap around. Real ones are added in a fixed order, so that results agree on
// every machine with those that models were trained with.
int32 ebs_dotProduct( const int8* vec1A, const int8* vec2A, int32 sizeA );
int32 ebs_dotProduct( const int16* vec1A, const int16* vec2A, int32 sizeA );
float ebs_dotProduct( const float* vec1A, const float* vec2A, int32 sizeA );
double ebs_dotProduct( const double* vec1A, const double* vec2A, int32 sizeA );

// The same for many rows and one vector. Each product is that of ebs_dotProduct() to the last bit, but the rows are
// added side by side, several times as fast.
void ebs_dotProducts( const float* const* rowsA, int32 rowCountA, const float* vecA, int32 sizeA, float* productsA );

// The same in the order of additions that is fastest, for results whose last bits don't matter.
void ebs_fastDotProducts( const float* const* rowsA, int32 rowCountA, const float* vecA, int32 sizeA,
                          float* productsA );

// Rows that meet many vectors. They are turned once, which makes the products of ebs_dotProducts() twice as fast.
class ebs_TurnedRows
{
public:
    void set( const float* const* rowsA, int32 rowCountA, int32 sizeA );
    void multiply( const float* vecA, float* productsA ) const { multiply( vecA, sizeE, sizeE, productsA ); }
    // The same where the vector stands in pieces of that size, a multiple of eight, which begin so far apart.
    void multiply( const float* vecA, int32 pieceSizeA, int64 pieceStepA, float* productsA ) const;
    int32 productCount() const { return 4 * groupsE; } // as many are written

private:
    template<int32 groups>
    void multiplyGroups( int32 groupA, const float* vecA, int32 pieceSizeA, int64 pieceStepA, float* productsA ) const;

    int32 sizeE = 0;
    int32 groupsE = 0;                          // of four rows
    ert_TmplArr<std::array<float, 4>> columnsE; // of each group, one group behind another
};
