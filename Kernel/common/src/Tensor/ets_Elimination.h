#pragma once

#include "ert_TmplArr.h"

#include <cmath>

// Gauss-Jordan elimination with full pivoting, in place, for matrices of either precision.
//
// Once a column has given its pivot only a unit vector would be left in it, so from then on it holds a column of the
// inverse. Columns beyond the square ones are right-hand sides and end as solutions.
template<class Mat>
class ets_Elimination
{
    using Vec = typename Mat::value_type;
    using Number = typename Vec::value_type;

public:
    explicit ets_Elimination( Mat& matA ) : matE( matA ), sizeE( matA.size() )
    {
        isFreeE.size( sizeE );
        originE.size( sizeE );
        for( int32 i = 0; i < sizeE; ++i )
        {
            isFreeE[i] = 1;
            originE[i] = i;
        }
    }

    // False when the matrix is singular, with the columns done so far.
    bool run()
    {
        for( int32 step = 0; step < sizeE; ++step )
        {
            int32 row = 0, column = 0;
            if( !findPivot( row, column ) )
                return false;
            if( row != column )
            {
                std::swap_ranges( matE[row].begin(), matE[row].end(), matE[column].begin() );
                std::swap( originE[row], originE[column] );
            }
            isFreeE[column] = 0;
            eliminate( column );
        }
        return true;
    }

    // Puts the columns of the inverse where they belong. A column that gave no pivot is still a unit vector.
    void sortInverse()
    {
        Vec sorted;
        sorted.size( sizeE );
        for( int32 row = 0; row < sizeE; ++row )
        {
            for( int32 i = 0; i < sizeE; ++i )
                sorted[originE[i]] = isFreeE[i] ? Number( row == i ) : matE[row][i];
            std::copy( sorted.begin(), sorted.end(), matE[row].begin() );
        }
    }

private:
    // The largest element whose row and column are free; among equals the first.
    bool findPivot( int32& rowA, int32& columnA ) const
    {
        Number largest = 0;
        for( int32 row = 0; row < sizeE; ++row )
        {
            const Number magnitude = isFreeE[row] ? largestOf( matE[row].data() ) : 0;
            if( magnitude > largest )
            {
                largest = magnitude;
                rowA = row;
            }
        }
        const Number* const elements = matE[rowA].data();
        columnA = 0;
        while( largest > 0 && std::fabs( elements[columnA] ) * isFreeE[columnA] != largest )
            ++columnA;
        return largest > 0;
    }

    Number largestOf( const Number* elementsA ) const
    {
        constexpr int32 lanes = 8; // side by side, so that they are compared at once
        Number largest[lanes] = {};
        int32 i = 0;
        for( ; i + lanes <= sizeE; i += lanes )
            for( int32 lane = 0; lane < lanes; ++lane )
            {
                const Number magnitude = std::fabs( elementsA[i + lane] ) * isFreeE[i + lane];
                largest[lane] = magnitude > largest[lane] ? magnitude : largest[lane];
            }
        for( ; i < sizeE; ++i )
            largest[0] = std::max( largest[0], std::fabs( elementsA[i] ) * isFreeE[i] );
        return *std::max_element( largest, largest + lanes );
    }

    void eliminate( int32 pivotA )
    {
        Vec& pivotRow = matE[pivotA];
        const int32 width = pivotRow.size();
        const Number factor = 1 / pivotRow[pivotA];
        pivotRow[pivotA] = 1;
        for( Number& element : pivotRow )
            element *= factor;
        const Number* __restrict const pivotElements = pivotRow.data();
        for( int32 row = 0; row < sizeE; ++row )
        {
            if( row == pivotA )
                continue;
            Number* __restrict const elements = matE[row].data();
            const Number share = elements[pivotA];
            elements[pivotA] = 0;
            for( int32 i = 0; i < width; ++i )
                elements[i] -= share * pivotElements[i];
        }
    }

    Mat& matE;
    int32 sizeE;
    ert_TmplArr<Number> isFreeE; // 1 until the row and column of that index have given their pivot, then 0
    ert_TmplArr<int32> originE;  // where each row stood at first
};

inline void ets_tell( bool* successA, bool isSuccessA )
{
    if( successA )
        *successA = isSuccessA;
}

template<class Mat>
Mat ets_inverse( Mat matA, bool* successA )
{
    ets_Elimination<Mat> elimination( matA );
    ets_tell( successA, elimination.run() );
    elimination.sortInverse();
    return matA;
}
