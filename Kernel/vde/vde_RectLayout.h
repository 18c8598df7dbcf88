#pragma once

#include "ert_Types.h"

#include <cstddef>
#include <vector>

// The weak features of a rectangle cascade, ready for tables of sums of one width. Their activities are whole numbers,
// so that it does not matter how many windows are judged at once.
class vde_RectLayout
{
public:
    struct Corner
    {
        int32 offset; // in the table, from the window on
        int32 weight;
    };
    struct Weak
    {
        size_t cornerEnd;
        int32 argWeight;
        int32 argOffset;
        int32 activities[16];
    };
    static constexpr int32 block = 8; // windows side by side

    // The sum of some weak features for a window, or for each window of a block. sumsA points to the first one.
    int32 sum( int32 firstA, int32 endA, const uint32* sumsA, int32 normaliserA ) const;
    void blockSums( int32 firstA, int32 endA, const uint32* sumsA, const int32* normalisersA, int32* resultA ) const;

    int32 intWidth = 0; // of the tables
    std::vector<Corner> corners;
    std::vector<Weak> weaks;

private:
    template<class Ints>
    void add( int32 firstA, int32 endA, const uint32* sumsA, const Ints& normalisersA, Ints& resultA ) const;
};
