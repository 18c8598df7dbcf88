/*
 * Multiplies windows of an image by all kernels of a convolution. vin_FloatWindows uses a window
 * where it lies, or copies it, and leaves the sums to ebs_TurnedRows. For bytes,
 * vin_Int8Kernels::set packs the weights by groups of four kernels, vin_Int8Windows widens the
 * image area to int16, its sums runs multiply on a window, and store brings the sums to the
 * result's exponent. set, multiply and FourSums must agree on the order of the weights. Both sums
 * methods return a buffer that their next call overwrites.
 */
#include "vin_Convolution.h"

#include "ert_Clones.h"
#include "vin_Layer.h"

#include <cstring>
#if defined( __SSE2__ )
#include <emmintrin.h>
#elif defined( __ARM_NEON )
#include <arm_neon.h>
#endif

// A spacing of 0 counts as 1 here: so the image bounds the size of the kernels.
vin_ImageSize vin_KernelShape::area() const
{
    // In double, so that no product overflows. 3 positions at spacing 2 with bundle 4 take ( 2 * 2
    // + 1 ) * 4 = 20 columns.
    return vin_area( ( ( size.w - 1.0 ) * std::max( spacing.x, 1 ) + 1 ) * std::max( bundle, 1 ),
                     ( size.h - 1.0 ) * std::max( spacing.y, 1 ) + 1 );
}

vin_FloatWindows::vin_FloatWindows( const vin_Image& imageA, const vin_Offset& offsetA, const vin_KernelShape& shapeA,
                                    const ebs_TurnedRows& kernelsA )
    : imageE( imageA ), offsetE( offsetA ), shapeE( shapeA ), kernelsE( kernelsA )
{
    sumsE.size( 2 * kernelsA.productCount() );
}

const float* vin_FloatWindows::sums( int32 columnA, int32 rowA )
{
    const vin_Offset corner( offsetE.x + columnA, offsetE.y + rowA );
    const vin_ImageSize& size = shapeE.size;
    const int32 rowSize = size.w * shapeE.bundle;
    if( shapeE.spacing.x == 1 && rowSize % 8 == 0 ) // needs no copy
    {
        // The step between rows is int64: a kernel of one row fits at any spacing.y, and spacing
        // times width can then exceed int32.
        kernelsE.multiply( imageE.row( corner.y ) + corner.x, rowSize, int64( shapeE.spacing.y ) * imageE.width(),
                           sumsE.data() );
        return sumsE.data();
    }
    // The copy closes the gaps between positions and rows, so multiply needs no step.
    if( shapeE.spacing.x == 1 && shapeE.spacing.y == 1 )
        imageE.getSubImage( corner, { rowSize, size.h }, windowE );
    else
        imageE.getSubImage( corner, shapeE.spacing, size, shapeE.bundle, windowE );
    kernelsE.multiply( windowE.data(), sumsE.data() );
    return sumsE.data();
}

// The sums of four kernels. Their weights stand by eights, two for each kernel, in the order that the processor likes.
#if defined( __SSE2__ )
struct FourSums
{
    // The two weights of a kernel stand side by side, as _mm_madd_epi16 multiplies them by the two
    // numbers of the pair and adds both products into one 32-bit sum.
    static int32 place( int32 kernelA, int32 numberA ) { return 2 * kernelA + numberA; }
    void add( const int16* weightsA, const int16* pairA )
    {
        // Both numbers as one int32, which _mm_set1_epi32 repeats for the four kernels.
        int32 pair;
        std::memcpy( &pair, pairA, sizeof pair );
        const __m128i weights = _mm_loadu_si128( reinterpret_cast<const __m128i*>( weightsA ) );
        sums = _mm_add_epi32( sums, _mm_madd_epi16( weights, _mm_set1_epi32( pair ) ) );
    }
    void store( int32* sumsA ) const { _mm_storeu_si128( reinterpret_cast<__m128i*>( sumsA ), sums ); }
    __m128i sums = _mm_setzero_si128();
};
#elif defined( __ARM_NEON )
struct FourSums
{
    // The first weights of the four kernels, then the second ones, as vmlal_s16 multiplies four
    // weights by one number.
    static int32 place( int32 kernelA, int32 numberA ) { return 4 * numberA + kernelA; }
    void add( const int16* weightsA, const int16* pairA )
    {
        sums = vmlal_s16( sums, vld1_s16( weightsA ), vdup_n_s16( pairA[0] ) );
        sums = vmlal_s16( sums, vld1_s16( weightsA + 4 ), vdup_n_s16( pairA[1] ) );
    }
    void store( int32* sumsA ) const { vst1q_s32( sumsA, sums ); }
    int32x4_t sums = vdupq_n_s32( 0 );
};
#else
struct FourSums
{
    static int32 place( int32 kernelA, int32 numberA ) { return 4 * numberA + kernelA; }
    void add( const int16* weightsA, const int16* pairA )
    {
        for( int32 i = 0; i < 8; ++i )
            sums[i % 4] += weightsA[i] * pairA[i / 4];
    }
    void store( int32* sumsA ) const { std::copy_n( sums, 4, sumsA ); }
    int32 sums[4] = {};
};
#endif

void vin_Int8Kernels::set( const vin_Int8ImageArr& weightsA, const vin_KernelShape& shapeA )
{
    // Before the check, so that weights that do not match leave none of the former kernels.
    clear();
    if( !vin_hold( weightsA, shapeA.count, shapeA.pixels() ) )
        return;
    // Rounded up: 9 kernels make 3 groups, and the places of the 3 kernels that the last one lacks
    // keep the weight 0.
    groupsE = ( shapeA.count + 3 ) / 4;
    expsE.size( shapeA.count );
    std::transform( weightsA.begin(), weightsA.begin() + shapeA.count, expsE.begin(),
                    []( const vin_Int8Image& imageA ) { return imageA.exp(); } );
    if( shapeA.pixels() == 0 )
        return;

    // A run is a stretch of numbers without gaps: a whole row of the kernel, or a single position
    // if spacing.x is not 1.
    const bool isSpaced = shapeA.spacing.x != 1;
    const int32 runSize = isSpaced ? shapeA.bundle : shapeA.size.w * shapeA.bundle;
    runsE = { isSpaced ? shapeA.size.w : 1, shapeA.size.h };
    runStepE = shapeA.spacing.x * shapeA.bundle;
    rowStepE = shapeA.spacing.y;
    // An odd run ends with half a pair, whose second weight stays 0: 9 numbers make 5 pairs.
    pairsE = ( runSize + 1 ) / 2;
    const int32 pairs = runsE.w * runsE.h * pairsE;
    weightsE.size( pairs, groupsE * 8 );
    std::fill( weightsE.begin(), weightsE.end(), 0 );
    for( int32 kernel = 0; kernel < shapeA.count; ++kernel )
    {
        int16* const group = weightsE.data() + kernel / 4 * pairs * 8;
        const int8* weight = weightsA[kernel].pixelPtr( 0 );
        // Kernel 5 is number 1 in group 1. Its weight 3 in run 0 belongs to pair 1, so it goes to
        // 8 + 3 with SSE2 and to 8 + 5 otherwise.
        for( int32 run = 0; run < runsE.w * runsE.h; ++run )
            for( int32 i = 0; i < runSize; ++i )
                group[8 * ( run * pairsE + i / 2 ) + FourSums::place( kernel % 4, i % 2 )] = *weight++;
    }
}

// Goes over the window once for several groups: a pair of numbers serves them all, and its weights
// for the next group lie groupSize further on. A group stores four sums, filled up or not, so 9
// kernels need room for 12.
template<int32 groups>
__attribute__( ( always_inline ) ) inline void vin_Int8Kernels::multiplyGroups( int32 groupA, const int16* windowA,
                                                                                int32 widthA, int32* sumsA ) const
{
    const int32 groupSize = runsE.w * runsE.h * pairsE * 8;
    const int16* weights = weightsE.data() + groupA * groupSize;
    FourSums sums[groups];
    for( int32 y = 0; y < runsE.h; ++y )
        for( int32 x = 0; x < runsE.w; ++x )
        {
            const int16* pair = windowA + y * rowStepE * widthA + x * runStepE;
            for( const int16* const end = pair + 2 * pairsE; pair < end; pair += 2, weights += 8 )
                for( int32 group = 0; group < groups; ++group )
                    sums[group].add( weights + group * groupSize, pair );
        }
    for( int32 group = 0; group < groups; ++group )
        sums[group].store( sumsA + 4 * ( groupA + group ) );
}

ERT_CLONES void vin_Int8Kernels::multiply( const int16* windowA, int32 widthA, int32* sumsA ) const
{
    // 7 groups go as 4 + 2 + 1.
    int32 group = 0;
    for( ; group + 4 <= groupsE; group += 4 )
        multiplyGroups<4>( group, windowA, widthA, sumsA );
    for( ; group + 2 <= groupsE; group += 2 )
        multiplyGroups<2>( group, windowA, widthA, sumsA );
    if( group < groupsE )
        multiplyGroups<1>( group, windowA, widthA, sumsA );
}

vin_Int8Windows::vin_Int8Windows( const vin_Int8Image& imageA, const vin_Offset& offsetA, const vin_ImageSize& areaA,
                                  const vin_Int8Kernels& kernelsA, int32 rExpA, ebs_ObjectStack& stackA )
    : kernelsE( kernelsA ), expE( int64( rExpA ) - imageA.exp() ), widthE( areaA.w ), imageE( stackA ), sumsE( stackA )
{
    // One number more than the area: an odd run at the very end reads the second half of its last
    // pair there. The weight for it is 0, but it has to be readable.
    imageE->size( areaA.w * areaA.h + 1 );
    for( int32 y = 0; y < areaA.h; ++y )
        std::copy_n( imageA.row( offsetA.y + y ) + offsetA.x, areaA.w, imageE->data() + y * areaA.w );
    ( *imageE )[areaA.w * areaA.h] = 0;
    sumsE->size( 2 * kernelsA.sumCount() );
}

const int32* vin_Int8Windows::sums( int32 columnA, int32 rowA )
{
    kernelsE.multiply( imageE->data() + rowA * widthE + columnA, widthE, sumsE->data() );
    return sumsE->data();
}

void vin_Int8Windows::store( const int32* sumsA, int8* outA ) const
{
    const ert_TmplArr<int32>& exps = kernelsE.exps();
    // One exponent for each kernel, so the sums of filled-up places are left out. With the
    // exponents -2 for the result, -2 for the image and -3 for the kernel the difference is 3, and
    // a sum of 30 is worth 30 / 8 = 3.75 units of the result.
    for( int32 i = 0; i < exps.size(); ++i )
        outA[i] = vin_requantize( sumsA[i], expE - exps[i] );
}
