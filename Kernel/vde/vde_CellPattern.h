#pragma once

#include "vde_Turn.h"

#include <algorithm>
#include <initializer_list>

class ebs_Fields;

// A rectangle of equal cells within a patch, in bytes as features store them.
struct vde_CellGrid
{
    void fields( ebs_Fields& f ); // in text a part of a line
    void turn( vde_Turn turnA, int32 columnsA, int32 rowsA, int32 patchWidthA, int32 patchHeightA )
    {
        const vde_PatchRect turned = rect( columnsA, rowsA ).turned( turnA, patchWidthA, patchHeightA );
        x = uint8( turned.x );
        y = uint8( turned.y );
        if( vde_isQuarter( turnA ) )
            std::swap( w, h );
    }
    bool isInside( int32 columnsA, int32 rowsA, int32 patchWidthA, int32 patchHeightA ) const
    {
        return rect( columnsA, rowsA ).isWithin( patchWidthA, patchHeightA );
    }
    vde_PatchRect rect( int32 columnsA, int32 rowsA ) const { return { x, y, columnsA * w, rowsA * h }; }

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
