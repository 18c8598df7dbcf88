/*
 * Estimates how far one jet is displaced from another by the phases of their wavelets, then rates
 * how alike they are once that shift is undone. Both entry points first call displacement() and
 * hand its result to products(). Both of these read the jets through Wavelets, four elements at a
 * time, which also wraps the remaining phase differences.
 */
#include "egc_phaseDisp.h"

#include "egc_GaborParam.h"

// Phases are integers with 65536 steps to a turn, so a quarter turn is 16384.
static constexpr float halfTurn = 32768;

namespace
{

// A lane for each of four wavelets.
using Lanes = float __attribute__( ( vector_size( 16 ) ) );
using IntLanes = int32 __attribute__( ( vector_size( 16 ) ) );

float sum( const Lanes& lanesA )
{
    return ( lanesA[0] + lanesA[1] ) + ( lanesA[2] + lanesA[3] );
}

// Up to four pairs of numbers; the others are 0.
struct Pairs
{
    template<class Pair>
    Pairs( const Pair* dataA, int32 countA )
    {
        static_assert( sizeof( Pair ) == 8 );
        Lanes low{}, high{};
        if( countA >= 4 )
        {
            __builtin_memcpy( &low, dataA, sizeof low );
            __builtin_memcpy( &high, dataA + 2, sizeof high );
        }
        else
        {
            // Copying only the pairs that exist avoids reading past the end. The lanes left at 0
            // have magnitude 0 and add nothing to the sums.
            __builtin_memcpy( &low, dataA, std::min( countA, 2 ) * sizeof( Pair ) );
            if( countA == 3 )
                __builtin_memcpy( &high, dataA + 2, sizeof( Pair ) );
        }
        // Turns a0 b0 a1 b1 and a2 b2 a3 b3 into a0 a1 a2 a3 and b0 b1 b2 b3.
        first = __builtin_shufflevector( low, high, 0, 2, 4, 6 );
        second = __builtin_shufflevector( low, high, 1, 3, 5, 7 );
    }
    Lanes first;
    Lanes second;
};

// Four wavelets of both jets, and what is left of their phase differences when one jet is moved.
struct Wavelets
{
    Wavelets( const ebs_AbsPhase* jet1A, const ebs_AbsPhase* jet2A, const ets_Float2DVec* kA, int32 countA,
              const ets_Float2DVec& movedA )
    {
        const Pairs k( kA, countA ), element1( jet1A, countA ), element2( jet2A, countA );
        kx = k.first;
        ky = -k.second; // rows grow downwards
        magnitude1 = element1.first;
        magnitude2 = element2.first;
        expected = movedA.x * kx + movedA.y * ky;

        // A sum of that size has its integer part in the lowest bits, rounded. Only 16 bits count.
        const Lanes rounded = expected * float( halfTurn / M_PI ) + 0x1.8p23f;
        // The casts take the bits as they are and convert no values: the second halves of the jet
        // elements are integers, not floats. The rounding trick holds while the expected phase is
        // within 64 turns.
        const IntLanes difference = IntLanes( element1.second ) - IntLanes( element2.second ) - IntLanes( rounded );
        // Shifting up and back extends the sign of the low 16 bits, which wraps to half a turn
        // either way: 40000 becomes -25536.
        rest = __builtin_convertvector( ( difference << 16 ) >> 16, Lanes ) * float( M_PI / halfTurn );
    }
    Lanes kx, ky;
    Lanes magnitude1, magnitude2;
    Lanes expected, rest; // in radians
};

// How far one jet is from the other. Each level takes the estimate of the coarser ones to tell full turns apart, and
// all levels so far are solved for the next one.
ets_Float2DVec displacement( const ebs_AbsPhase* jet1A, const ebs_AbsPhase* jet2A, const egc_GaborParam& gaborParamA,
                             int32 startA, int32 endA )
{
    ets_Float2DVec moved( 0, 0 );
    Lanes xx{}, xy{}, yy{}, x{}, y{};
    for( int32 begin, end = endA; end > startA; end = begin )
    {
        // Levels are taken from the end of the bank backwards. The limit keeps a range that starts
        // inside a level from reaching below startA.
        begin = std::max( gaborParamA.levelBegin( end - 1 ), startA );
        for( int32 i = begin; i < end; i += 4 )
        {
            const Wavelets wavelets( jet1A + i, jet2A + i, gaborParamA.kArr().data() + i, end - i, moved );
            const Lanes weight = wavelets.magnitude1 * wavelets.magnitude2;
            const Lanes weightX = weight * wavelets.kx, weightY = weight * wavelets.ky;
            // Puts the full turns back. If 7 radians are expected and the phases differ by 0.5,
            // the rest wraps to about -0.22 and the difference is 6.78, which is 0.5 plus one
            // turn.
            const Lanes difference = wavelets.expected + wavelets.rest;
            // These are the sums of a least squares fit, weighted by both magnitudes. They are not
            // reset between levels.
            xx += weightX * wavelets.kx;
            xy += weightX * wavelets.ky;
            yy += weightY * wavelets.ky;
            x += weightX * difference;
            y += weightY * difference;
        }
        const float sumXX = sum( xx ), sumXY = sum( xy ), sumYY = sum( yy ), sumX = sum( x ), sumY = sum( y );
        const float determinant = sumXX * sumYY - sumXY * sumXY;
        // With all weights 0 the test fails too, so nothing is divided by 0 and the last estimate
        // stays.
        if( determinant > 1e-6f * sumXX * sumYY ) // less is rounding, when all waves go one way
            moved = ets_Float2DVec( ( sumYY * sumX - sumXY * sumY ) / determinant,
                                    ( sumXX * sumY - sumXY * sumX ) / determinant );
    }
    return moved;
}

struct Products
{
    float similarity;
    float square1;
    float square2;
};
Products products( const ebs_AbsPhase* jet1A, const ebs_AbsPhase* jet2A, const egc_GaborParam& gaborParamA,
                   int32 startA, int32 endA, const ets_Float2DVec& movedA )
{
    Lanes similarity{}, square1{}, square2{};
    for( int32 i = startA; i < endA; i += 4 )
    {
        const Wavelets wavelets( jet1A + i, jet2A + i, gaborParamA.kArr().data() + i, endA - i, movedA );
        // Exact at 0 but too low far out: half a turn gives about -3.9 instead of -1, so a
        // similarity can fall below -1.
        const Lanes cosine = 1 - wavelets.rest * wavelets.rest * 0.5f; // nearly
        similarity += wavelets.magnitude1 * wavelets.magnitude2 * cosine;
        square1 += wavelets.magnitude1 * wavelets.magnitude1;
        square2 += wavelets.magnitude2 * wavelets.magnitude2;
    }
    return { sum( similarity ), sum( square1 ), sum( square2 ) };
}

} // namespace

float egc_phaseDisp( const ebs_AbsPhase* jet1A, const ebs_AbsPhase* jet2A, const egc_GaborParam& gaborParamA,
                     ets_Float2DVec& vecA )
{
    const int32 count = gaborParamA.size();
    vecA = ets_Float2DVec( 0, 0 );
    // A single wavelet tells the shift along its own direction only, so no fit is tried.
    if( count <= 1 )
        return 0;
    vecA = displacement( jet1A, jet2A, gaborParamA, 0, count );
    return products( jet1A, jet2A, gaborParamA, 0, count, vecA ).similarity;
}

float egc_phaseDispRange( const ebs_AbsPhase* jet1A, const ebs_AbsPhase* jet2A, const egc_GaborParam& gaborParamA,
                          int32 startA, int32 countA, ets_Float2DVec& vecA )
{
    vecA = ets_Float2DVec( 0, 0 );
    if( countA <= 1 )
        return 0;
    vecA = displacement( jet1A, jet2A, gaborParamA, startA, startA + countA );
    const Products sums = products( jet1A, jet2A, gaborParamA, startA, startA + countA, vecA );
    const double lengths = std::sqrt( double( sums.square1 * sums.square2 ) );
    // A jet without any magnitude in the range gives 0 instead of a division by 0.
    return lengths > 0 ? float( sums.similarity / lengths ) : 0;
}
