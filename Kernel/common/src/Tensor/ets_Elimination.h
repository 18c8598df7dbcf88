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
        largestE.size( sizeE );
        originE.size( sizeE );
        for( int32 i = 0; i < sizeE; ++i )
        {
            isFreeE[i] = true;
            largestE[i] = 0;
            originE[i] = i;
        }
    }

    // False when the matrix is singular, with the columns done so far.
    bool run()
    {
        for( const Vec& row : matE )
            noteLargest( row.data() );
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
            isFreeE[column] = false;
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
    // The largest element whose row and column are free; among equals the first, row by row.
    bool findPivot( int32& rowA, int32& columnA ) const
    {
        Number largest = 0;
        for( int32 column = 0; column < sizeE; ++column )
            if( isFreeE[column] )
                largest = std::max( largest, largestE[column] );
        rowA = sizeE;
        for( int32 column = 0; column < sizeE; ++column )
            if( isFreeE[column] && largestE[column] == largest )
                for( int32 row = 0; row < rowA; ++row )
                    if( isFreeE[row] && std::fabs( matE[row][column] ) == largest )
                    {
                        rowA = row;
                        columnA = column;
                    }
        return largest > 0;
    }

    void noteLargest( const Number* __restrict elementsA )
    {
        Number* __restrict const largest = largestE.data();
        for( int32 i = 0; i < sizeE; ++i )
        {
            const Number magnitude = std::fabs( elementsA[i] );
            largest[i] = magnitude > largest[i] ? magnitude : largest[i];
        }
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
        std::fill( largestE.begin(), largestE.end(), Number( 0 ) );
        for( int32 row = 0; row < sizeE; ++row )
        {
            if( row == pivotA )
                continue;
            Number* __restrict const elements = matE[row].data();
            const Number share = elements[pivotA];
            elements[pivotA] = 0;
            for( int32 i = 0; i < width; ++i )
                elements[i] -= share * pivotElements[i];
            if( isFreeE[row] )
                noteLargest( elements ); // while the row is at hand
        }
    }

    Mat& matE;
    int32 sizeE;
    ert_TmplArr<bool> isFreeE;    // until the row and column of that index have given their pivot
    ert_TmplArr<Number> largestE; // of each column, among the free rows
    ert_TmplArr<int32> originE;   // where each row stood at first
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
