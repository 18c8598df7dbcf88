#pragma once

#include "ebs_DotProduct.h"
#include "ebs_FloatArr.h"
#include "ebs_IntArr.h"
#include "ebs_ObjectStack.h"
#include "ebs_ShortArr.h"
#include "vin_Image.h"

// The kernels of a convolution, in positions. A weight image holds the numbers of one, row by row.
struct vin_KernelShape
{
    vin_ImageSize area() const; // that a window covers, in columns and rows
    double pixels() const { return double( size.w ) * size.h * bundle; }

    int32 count = 0;
    int32 bundle = 0;
    vin_ImageSize size;
    ets_Int2DVec spacing = { 1, 1 }; // from one position of a kernel to the next
};

// An image of floats, seen through windows.
class vin_FloatWindows
{
public:
    using Sum = float;
    vin_FloatWindows( const vin_Image& imageA, const vin_Offset& offsetA, const vin_KernelShape& shapeA,
                      const ebs_TurnedRows& kernelsA );
    // The sum of the products of each kernel with the window that begins there, from the offset on.
    const float* sums( int32 columnA, int32 rowA );
    float* moreSums() { return sumsE.data() + kernelsE.productCount(); } // room for as many
    void store( const float* sumsA, float* outA ) const { std::copy_n( sumsA, shapeE.count, outA ); } // as results

private:
    const vin_Image& imageE;
    const vin_Offset offsetE;
    const vin_KernelShape& shapeE;
    const ebs_TurnedRows& kernelsE;
    vin_Image windowE;
    ebs_FloatArr sumsE;
};

// 8-bit kernels, laid out to meet a window all at once. Their numbers have 16 bits here: processors multiply eight of
// those by one instruction.
class vin_Int8Kernels
{
public:
    void set( const vin_Int8ImageArr& weightsA, const vin_KernelShape& shapeA ); // takes none if weights are missing
    void clear() { *this = vin_Int8Kernels(); }

    // The sum of the products of each kernel with a window. Rows of the image are so long; behind the last one follows
    // another number. There is room for sumCount() sums.
    void multiply( const int16* windowA, int32 widthA, int32* sumsA ) const;
    int32 sumCount() const { return 4 * groupsE; }
    const ert_TmplArr<int32>& exps() const { return expsE; } // of each kernel

private:
    template<int32 groups>
    void multiplyGroups( int32 groupA, const int16* windowA, int32 widthA, int32* sumsA ) const;

    // A run is what stands side by side in the image: a row of the kernel, or each bundle if they are spaced.
    vin_ImageSize runsE;
    int32 runStepE = 0;
    int32 rowStepE = 0;
    int32 pairsE = 0;              // of numbers in a run
    int32 groupsE = 0;             // of four kernels
    eim_TmplImage<int16> weightsE; // group by group, pair by pair
    ert_TmplArr<int32> expsE;
};

// As vin_FloatWindows.
class vin_Int8Windows
{
public:
    using Sum = int32;
    vin_Int8Windows( const vin_Int8Image& imageA, const vin_Offset& offsetA, const vin_ImageSize& areaA,
                     const vin_Int8Kernels& kernelsA, int32 rExpA, ebs_ObjectStack& stackA );
    const int32* sums( int32 columnA, int32 rowA );
    int32* moreSums() { return sumsE->data() + kernelsE.sumCount(); }
    void store( const int32* sumsA, int8* outA ) const;

private:
    const vin_Int8Kernels& kernelsE;
    const int64 expE; // of the result over that of the image
    const int32 widthE;
    const ebs_ScratchObject<ebs_ShortArr> imageE;
    const ebs_ScratchObject<ebs_IntArr> sumsE;
};
