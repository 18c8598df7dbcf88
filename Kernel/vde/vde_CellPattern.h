#pragma once

#include "ert_Types.h"

#include <algorithm>
#include <initializer_list>

class ebs_Fields;

// A quarter turn of a picture, clockwise or not, or its mirror image: left and right exchanged, or top and bottom.
enum vde_Turn
{
    vde_RIGHT,
    vde_LEFT,
    vde_MIRROR_X,
    vde_MIRROR_Y
};

// Where a cell of a grid goes.
struct vde_Cell
{
    int32 column;
    int32 row;
    vde_Cell turned( vde_Turn turnA, int32 columnsA, int32 rowsA ) const
    {
        switch( turnA )
        {
        case vde_RIGHT:
            return { rowsA - 1 - row, column };
        case vde_LEFT:
            return { row, columnsA - 1 - column };
        case vde_MIRROR_X:
            return { columnsA - 1 - column, row };
        default:
            return { column, rowsA - 1 - row };
        }
    }
};

// A rectangle of equal cells within a patch, in bytes as features store them.
struct vde_CellGrid
{
    void fields( ebs_Fields& f ); // in text a part of a line
    void turn( vde_Turn turnA, int32 columnsA, int32 rowsA, int32 patchWidthA, int32 patchHeightA )
    {
        const int32 right = patchWidthA - x - columnsA * w, below = patchHeightA - y - rowsA * h;
        const vde_CellGrid old = *this;
        if( turnA == vde_RIGHT )
            *this = { uint8( below ), old.x, old.h, old.w };
        else if( turnA == vde_LEFT )
            *this = { old.y, uint8( right ), old.h, old.w };
        else if( turnA == vde_MIRROR_X )
            x = uint8( right );
        else
            y = uint8( below );
    }
    bool isInside( int32 columnsA, int32 rowsA, int32 patchWidthA, int32 patchHeightA ) const
    {
        return x + columnsA * w <= patchWidthA && y + rowsA * h <= patchHeightA;
    }

    uint8 x = 0;
    uint8 y = 0;
    uint8 w = 0; // of a cell
    uint8 h = 0;
};

// The patterns of light and dark cells that compact features look for, by their numbers in stored features. The sum
// over the cells, each by its weight, is taken from the corners of the grid in a table of sums.
class vde_CellPattern
{
public:
    vde_CellPattern( int32 columnsA, int32 rowsA, std::initializer_list<int32> cellsA );
    static constexpr int32 count = 19;
    static const vde_CellPattern& of( int32 typeA );
    // The type that sees in the turned picture what this one sees, or the negative of it.
    static int32 turned( int32 typeA, vde_Turn turnA, bool& isNegativeA );

    struct Corner
    {
        int32 column;
        int32 row;
        int32 weight;
    };
    const Corner* begin() const { return cornersE; }
    const Corner* end() const { return cornersE + cornerCountE; }

    int32 columns;
    int32 rows;
    int32 cells[9] = {}; // weights, row by row

private:
    Corner cornersE[16]; // those with a weight
    int32 cornerCountE = 0;
};
