#include "vde_RectLayout.h"

#include "ert_Clones.h"

#include <cstring>

#define K_INLINE __attribute__( ( always_inline ) ) inline

using Block = int32 __attribute__( ( vector_size( 4 * vde_RectLayout::block ) ) );

K_INLINE static void addFrom( const int32* tableA, const int32& indexA, int32& sumA )
{
    sumA += tableA[indexA];
}
K_INLINE static void addFrom( const int32* tableA, const Block& indexesA, Block& sumsA )
{
    sumsA += Block{ tableA[indexesA[0]], tableA[indexesA[1]], tableA[indexesA[2]], tableA[indexesA[3]],
                    tableA[indexesA[4]], tableA[indexesA[5]], tableA[indexesA[6]], tableA[indexesA[7]] };
}

// The same formulas work on one window and on several.
template<class Ints>
K_INLINE void vde_RectLayout::add( int32 firstA, int32 endA, const uint32* sumsA, const Ints& normalisersA,
                                   Ints& resultA ) const
{
    const Corner* corner = corners.data() + ( firstA ? weaks[size_t( firstA - 1 )].cornerEnd : 0 );
    for( int32 i = firstA; i < endA; ++i )
    {
        const Weak& weak = weaks[size_t( i )];
        const Corner* const end = corners.data() + weak.cornerEnd;
        Ints response = {};
        for( ; corner < end; ++corner )
        {
            Ints sums;
            std::memcpy( &sums, sumsA + corner->offset, sizeof sums );
            response += sums * corner->weight;
        }
        Ints step = ( response * weak.argWeight * normalisersA + weak.argOffset ) >> 24;
        step = step > 0 ? step : Ints{};
        step = step < 15 ? step : Ints{} + 15;
        addFrom( weak.activities, step, resultA );
    }
}

int32 vde_RectLayout::sum( int32 firstA, int32 endA, const uint32* sumsA, int32 normaliserA ) const
{
    int32 sum = 0;
    add( firstA, endA, sumsA, normaliserA, sum );
    return sum;
}

ERT_CLONES void vde_RectLayout::blockSums( int32 firstA, int32 endA, const uint32* sumsA, const int32* normalisersA,
                                           int32* resultA ) const
{
    Block normalisers, sums = {};
    std::memcpy( &normalisers, normalisersA, sizeof normalisers );
    add( firstA, endA, sumsA, normalisers, sums );
    std::memcpy( resultA, &sums, sizeof sums );
}
