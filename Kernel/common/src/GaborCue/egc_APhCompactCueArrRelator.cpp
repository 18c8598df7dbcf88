/*
 * Compares two arrays of jets index by index and returns the mean similarity, in which jets below
 * the threshold count as 0. Objects and templates take two paths that meet in compare(): reduced
 * jets are first expanded into workE, one array per side, and collections are gone through member
 * by member for the best value. dispSim() estimates the shift between two jets from their phases
 * and then weighs how well the phases agree, while magnitudeSim() leaves the phases out. The waves
 * in workE are kept from call to call.
 */
#include "egc_APhCompactCueArrRelator.h"

#include "ebs_Fields.h"
#include "egc_APhReducedCueArr.h"
#include "egc_DispCueArrThrRelator.h"
#include "egc_GaborParam.h"
#include "egc_Math.h"
#include "evc_CueArr.h"

#include <tuple>

void egc_APhCompactCueArrRelator::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "threshold =   ", thresholdE );
    // Data of version 100 leave useDispSimE as it was.
    if( version > 100 )
        f( "use disp sim = ", useDispSimE );
}

bool egc_APhCompactCueArrRelator::convert( const ebs_Object& objectA )
{
    const auto* const relator = ebs_as<egc_DispCueArrThrRelator>( &objectA );
    if( relator )
        thresholdE = relator->threshold();
    return relator;
}

bool egc_APhCompactCueArrRelator::acceptsCue1( const evc_Cue& cueA ) const
{
    return ebs_as<egc_APhCompactCueArr>( &cueA ) || ebs_as<egc_APhReducedCueArr>( &cueA );
}

// They are computed again only for another bank.
const egc_APhCompactCueArrRelator::Wave* egc_APhCompactCueArrRelator::waves( const egc_TemplateInfo& bankA ) const
{
    // Sigma, precision and the number of cues are left out, so a change in these alone keeps the
    // waves.
    const auto valuesOf = []( const egc_TemplateInfo& infoA )
    { return std::tie( infoA.levels, infoA.directions, infoA.maximum, infoA.factor ); };
    std::vector<Wave>& waves = workE->waves;
    if( valuesOf( workE->bank ) != valuesOf( bankA ) )
    {
        egc_GaborParam param;
        param.init( bankA.levels, bankA.directions, bankA.maximum, bankA.factor, bankA.sigma, bankA.precision );
        waves.clear();
        // At 4096 per radian, int16 holds components up to just below 8 radians per pixel; pi / 2
        // becomes 6434.
        for( const ets_Float2DVec& k : param.kArr() )
            waves.push_back( { int16( ebs_round( k.x * 4096 ) ), int16( ebs_round( -k.y * 4096 ) ) } );
        workE->bank = bankA;
    }
    return waves.data();
}

// Both similarities are 2^22 for equal jets.
static int32 magnitudeSim( const int16* jet1A, const int16* jet2A, int32 sizeA )
{
    int32 sum = 0;
    for( int32 i = 0; i < 2 * sizeA; i += 2 )
        sum += jet1A[i] * jet2A[i];
    // Magnitudes with 14 bits give products with 28. For jets of length 1 the sum stays at about
    // 2^28 or less, which fits into int32. Adding 32, half of what is shifted out, rounds.
    return ( sum + 32 ) >> 6;
}

// What egc_phaseDisp() computes, in 32 bits. Radians have 16 bits behind the point, or 12 where that is said, the
// displacement 10. Indexes have 64 bits: with those that may wrap, the loops would not become vectors.
int32 egc_APhCompactCueArrRelator::dispSim( const int16* jet1A, const int16* jet2A, const egc_TemplateInfo& bankA,
                                            const Wave* wavesA )
{
    const int32 size = bankA.jetSize();
    // One wave cannot tell a shift in two dimensions; such jets give 0 even when they are equal.
    if( size < 2 )
        return 0;
    int32 movedX = 0, movedY = 0;
    // 12 bits of the wave and 10 of the displacement make 22, so 6 go to leave radians with 16.
    const auto expected = [&]( int64 indexA )
    { return ( wavesA[indexA].x * movedX + wavesA[indexA].y * movedY ) >> 6; };
    const auto rest = [&]( int64 indexA, int32 expectedA ) // as a phase
    {
        const int32 difference = jet1A[2 * indexA + 1] - jet2A[2 * indexA + 1];
        // 163 / 1024 is about 1 / ( 2 pi ) and turns radians into a phase. The cast wraps the
        // result to within half a turn: with nothing expected, 30000 - ( -30000 ) = 60000 becomes
        // -5536.
        return int32( int16( difference - ( ( 163 * expectedA ) >> 10 ) ) );
    };
    const auto product = [&]( int64 indexA ) { return jet1A[2 * indexA] * jet2A[2 * indexA]; };

    int32 xx = 0, xy = 0, yy = 0, x = 0, y = 0;
    // The sums are not reset: each level adds its equations to those before, and the displacement
    // found so far predicts the phases of the next level.
    for( int32 level = bankA.levels; level > 0; --level )
    {
        for( int64 i = ( level - 1 ) * bankA.directions, end = i + bankA.directions; i < end; ++i )
        {
            const Wave wave = wavesA[i];
            const int32 wanted = expected( i );
            // 3217 / 512 is about 2 pi: a rest of 16384, a quarter turn, becomes 102944, which is
            // 1.571 with 16 bits.
            const int32 difference = ( wanted + ( ( rest( i, wanted ) * 3217 ) >> 9 ) ) >> 4; // 12 bits
            const int32 weight = ( 8192 + product( i ) ) >> 14;
            const int32 weightX = ( wave.x * weight ) >> 14, weightY = ( wave.y * weight ) >> 14;
            xx += ( wave.x * weightX ) >> 2;
            xy += ( wave.y * weightX ) >> 2;
            yy += ( wave.y * weightY ) >> 2;
            x += ( difference * weightX ) >> 2;
            y += ( difference * weightY ) >> 2;
        }
        // Level 5 is shifted by 8 and level 1 by 10. From level 22 on, 10 - level / 2 would be
        // negative, and such a shift is undefined.
        const int32 shift = level < 22 ? 10 - level / 2 : 31; // the more levels there are in the sums, the more
        const int32 sumXX = xx >> shift, sumXY = xy >> shift, sumYY = yy >> shift, sumX = x >> shift, sumY = y >> shift;
        const int32 determinant = ( sumYY * sumXX - sumXY * sumXY ) >> 6;
        // Without a solution, as when the magnitudes are 0, the displacement found before stays.
        if( determinant == 0 )
            continue;
        // With s bits behind the point in the sums, the determinant has 2s - 6, its inverse 36 -
        // 2s and the numerators below 2s - 10. Their product has 26 whatever the shift was, and 16
        // go to leave the 10 of the displacement.
        const int32 inverse = ( 1 << 30 ) / determinant;
        movedY = ( ( ( sumY * sumXX - sumX * sumXY ) >> 10 ) * inverse ) >> 16;
        movedX = ( ( ( sumX * sumYY - sumY * sumXY ) >> 10 ) * inverse ) >> 16;
    }

    int32 sum = 0;
    for( int64 i = 0; i < size; ++i )
    {
        const int32 angle = ( rest( i, expected( i ) ) * 3217 ) >> 13; // 12 bits
        // 1 - angle^2 / 2 stands for the cosine, with 13 bits: 8192 for no rest, but about -3.9
        // times that for half a turn, so phases that fit badly weigh more than a true cosine would
        // let them.
        const int32 cosine = ( ( 1 << 24 ) - ( ( angle * angle ) >> 1 ) ) >> 11;
        // 13 bits times 12 make 25, and 3 go, rounded by the 4, to reach the scale of 2^22.
        sum += ( cosine * ( product( i ) >> 16 ) + 4 ) >> 3;
    }
    return sum;
}

float egc_APhCompactCueArrRelator::compare( const egc_APhCompactCueArr& arr1A, const egc_APhCompactCueArr& arr2A ) const
{
    const egc_TemplateInfo &bank = arr1A.info(), &other = arr2A.info();
    // An empty first array gives 0 before the shapes are compared. Otherwise the second may have
    // more jets than the first, and the surplus is ignored.
    if( bank.elements() == 0 )
        return 0;
    if( other.cues < bank.cues || other.levels != bank.levels || other.directions != bank.directions )
        ert_raiseError( "egc_APhCompactCueArrRelator: cannot compare %i jets of %i x %i elements with %i of %i x %i",
                        bank.cues, bank.levels, bank.directions, other.cues, other.levels, other.directions );
    const Wave* const waves = this->waves( bank );
    const auto sim = [&]( int32 indexA )
    {
        const int16 *const jet1 = arr1A.jet( indexA ), *const jet2 = arr2A.jet( indexA );
        const int32 sum = useDispSimE ? dispSim( jet1, jet2, bank, waves ) : magnitudeSim( jet1, jet2, bank.jetSize() );
        return float( sum ) / ( 1 << 22 );
    };
    return egc_thresholdMean( bank.cues, thresholdE, sim );
}

// The cue as one whose jets can be compared, or none.
static const egc_APhCompactCueArr* jetsOf( const evc_Cue& cueA, egc_APhCompactCueArr& workA )
{
    const auto* const reduced = ebs_as<egc_APhReducedCueArr>( &cueA );
    if( !reduced )
        return ebs_as<egc_APhCompactCueArr>( &cueA );
    // The result lives in workA until the next import into it, so the two sides need an array
    // each.
    workA.import( *reduced );
    return &workA;
}

static constexpr char cueSim[] = "float egc_APhCompactCueArrRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) "
                                 "const";
static constexpr char templateSim[] = "float egc_APhCompactCueArrRelator::sim( const uint32* arr1A, int32 arr1SizeA, "
                                      "const uint32* arr2A, int32 arr2SizeA ) const";

template<class Sim>
static float bestMember( const evc_Cue& cueA, const char* refusalA, const Sim& simA )
{
    const auto* const collection = ebs_as<evc_CueCollection>( &cueA );
    if( !collection )
        ert_raiseError( refusalA, cueSim, cueA.classId().name() );
    // Starting at 0, an empty collection or one with negative values alone gives 0.
    float best = 0;
    for( int32 i = 0; i < collection->count(); ++i )
        best = std::max( best, simA( collection->cue( i ) ) );
    return best;
}

float egc_APhCompactCueArrRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    const egc_APhCompactCueArr* const jets1 = jetsOf( cue1A, workE->arr1 );
    if( !jets1 )
        return bestMember( cue1A,
                           "%s:\ncue1A '%s' is incompatible with relator.\nPossibly caused by invalid combination of "
                           "modules.",
                           [&]( const evc_Cue& memberA ) { return sim( memberA, cue2A ); } );
    const egc_APhCompactCueArr* const jets2 = jetsOf( cue2A, workE->arr2 );
    // jets1 may lie in workE->arr1. It is passed on as a compact array, which jetsOf() returns as
    // it is, so the calls for the members do not overwrite it.
    if( !jets2 )
        return bestMember( cue2A,
                           "%s:\ncue2A '%s' is incompatible with relator\nPossibly caused by invalid combination of "
                           "modules.",
                           [&]( const evc_Cue& memberA ) { return sim( *jets1, memberA ); } );
    return compare( *jets1, *jets2 );
}

static bool isArr( const evc_Words& templateA )
{
    return templateA[1] == evc_CueArr::record().id();
}

static const egc_APhCompactCueArr& imported( const evc_Words& templateA, egc_APhCompactCueArr& workA )
{
    if( templateA[1] != egc_APhCompactCueArr::record().id() && templateA[1] != egc_APhReducedCueArr::record().id() )
        ert_raiseError( "%s:\nCannot handle object %s\n", templateSim, templateA.className() );
    workA.importArr( templateA.data, templateA.size );
    return workA;
}

float egc_APhCompactCueArrRelator::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A,
                                        int32 arr2SizeA ) const
{
    const ebs_DepthGuard depth;
    const evc_Words cue1 = egc_template( arr1A, arr1SizeA, templateSim );
    const evc_Words cue2 = egc_template( arr2A, arr2SizeA, templateSim );
    const auto compareMember = [&]( const evc_Words& memberA )
    { return sim( memberA.data, memberA.size, cue2.data, cue2.size ); };
    // A single first template is imported once and then compared with each member of the second,
    // for which arr2 alone is filled anew.
    return isArr( cue1 ) ? evc_bestMember( cue1, templateSim, compareMember )
                         : compare( imported( cue1, workE->arr1 ), cue2 );
}

float egc_APhCompactCueArrRelator::compare( const egc_APhCompactCueArr& arr1A, const evc_Words& template2A ) const
{
    const ebs_DepthGuard depth;
    const auto compareMember = [&]( const evc_Words& memberA ) { return compare( arr1A, memberA ); };
    return isArr( template2A ) ? evc_bestMember( template2A, templateSim, compareMember )
                               : compare( arr1A, imported( template2A, workE->arr2 ) );
}
