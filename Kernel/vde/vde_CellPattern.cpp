/*
 * Prepares weighted cell patterns for use with a table of sums, and finds what a pattern becomes
 * when the picture is turned. The constructor reduces the cells to corner weights, which begin()
 * and end() hand out. turned() moves the cells themselves and looks the result up in the same
 * fixed table, so a stored type number stays a valid index after a turn.
 */
#include "vde_CellPattern.h"

#include "ebs_Fields.h"

void vde_CellGrid::fields( ebs_Fields& f )
{
    f.word( "x = " );
    f.value( x );
    f.word( " y = " );
    f.value( y );
    f.word( " w = " );
    f.value( w );
    f.word( " h = " );
    f.value( h );
}

vde_CellPattern::vde_CellPattern( int32 columnsA, int32 rowsA, std::initializer_list<int32> cellsA )
    : columns( columnsA ), rows( rowsA )
{
    // The list runs row by row and may hold nine cells at most. Those left over stay 0, which the
    // comparison in turned() relies on.
    std::copy( cellsA.begin(), cellsA.end(), cells );
    const auto weight = [&]( int32 columnA, int32 rowA )
    {
        const bool isCell = columnA >= 0 && rowA >= 0 && columnA < columns && rowA < rows;
        return isCell ? cells[rowA * columns + columnA] : 0;
    };
    for( int32 row = 0; row <= rows; ++row )
        for( int32 column = 0; column <= columns; ++column )
        {
            // A cell's sum takes four corners of the table, and neighbouring cells share some of
            // them, so their weights are merged here. For the cells 1, -1 side by side the upper
            // corners get 1, -2, 1 and the lower ones -1, 2, -1. Cells outside the grid weigh 0,
            // which lets the border use the same formula.
            const int32 sum = weight( column, row ) - weight( column - 1, row ) - weight( column, row - 1 ) +
                              weight( column - 1, row - 1 );
            // Corners whose weights cancel need no lookup. A grid of 3 by 3 cells has 16 corners,
            // which is all that cornersE can hold.
            if( sum )
                cornersE[cornerCountE++] = { column, row, sum };
        }
}

// A single dark cell weighs as much as all others, so that an even patch gives 0.
static const vde_CellPattern patterns[vde_CellPattern::count] = { { 2, 1, { 1, -1 } },
                                                                  { 3, 1, { 1, -2, 1 } },
                                                                  { 4, 1, { 1, -1, -1, 1 } },
                                                                  { 1, 2, { 1, -1 } },
                                                                  { 1, 3, { 1, -2, 1 } },
                                                                  { 1, 4, { 1, -1, -1, 1 } },
                                                                  { 3, 3, { 1, 1, 1, 1, -8, 1, 1, 1, 1 } },
                                                                  { 2, 2, { 1, -1, -1, 1 } },
                                                                  { 2, 2, { 1, -3, 1, 1 } },
                                                                  { 2, 2, { 1, 1, 1, -3 } },
                                                                  { 2, 2, { 1, 1, -3, 1 } },
                                                                  { 2, 2, { -3, 1, 1, 1 } },
                                                                  { 3, 2, { 1, -5, 1, 1, 1, 1 } },
                                                                  { 3, 2, { 1, 1, 1, 1, -5, 1 } },
                                                                  { 2, 3, { 1, 1, 1, -5, 1, 1 } },
                                                                  { 2, 3, { 1, 1, -5, 1, 1, 1 } },
                                                                  { 3, 2, { 1, -1, 1, -1, 1, -1 } },
                                                                  { 2, 3, { 1, -1, -1, 1, 1, -1 } },
                                                                  { 1, 1, { 1 } } };

// typeA indexes the table directly, so it must lie within 0 to count - 1.
const vde_CellPattern& vde_CellPattern::of( int32 typeA )
{
    return patterns[typeA];
}

int32 vde_CellPattern::turned( int32 typeA, vde_Turn turnA, bool& isNegativeA )
{
    const vde_CellPattern& pattern = of( typeA );
    const int32 columns = vde_isQuarter( turnA ) ? pattern.rows : pattern.columns;
    int32 cells[9] = {};
    for( int32 row = 0; row < pattern.rows; ++row )
        for( int32 column = 0; column < pattern.columns; ++column )
        {
            // The grid is treated as a small patch with cells of size 1, so the cells move by the
            // same rule as the rectangles of features.
            const vde_PatchRect cell =
                vde_PatchRect{ column, row, 1, 1 }.turned( turnA, pattern.columns, pattern.rows );
            cells[cell.y * columns + cell.x] = pattern.cells[row * pattern.columns + column];
        }
    const auto isEqual = [&]( const vde_CellPattern& otherA, int32 signA )
    {
        // Equal columns and an equal number of cells fix the shape; a row of 4 and a square of 2
        // by 2 differ in the columns.
        return otherA.columns == columns && otherA.columns * otherA.rows == pattern.columns * pattern.rows &&
               std::equal( cells, cells + 9, otherA.cells, [=]( int32 a, int32 b ) { return a == signA * b; } );
    };
    for( int32 type = 0; type < count; ++type )
        if( isEqual( of( type ), 1 ) || isEqual( of( type ), -1 ) )
        {
            // The caller has to negate the weight of the feature when this is set. Mirrored left
            // to right, 1, -1 becomes -1, 1, which the table holds only as the negative of type 0.
            isNegativeA = !isEqual( of( type ), 1 );
            return type;
        }
    ert_raiseError( "vde_CellPattern: type '%i' has no counterpart", typeA );
}
