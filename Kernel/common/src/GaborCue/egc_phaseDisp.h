#pragma once

#include "egc_Math.h"

class egc_GaborParam;
struct ets_Float2DVec;

// How alike two jets are when one is moved to where it fits best. The phases of their wavelets tell how far that is:
// coarse ones first, since they are unambiguous over a long way, then finer ones, which are exact. The jets have an
// element for each wavelet of the bank; when both have length 1, equal ones give 1.
float egc_phaseDisp( const ebs_AbsPhase* jet1A, const ebs_AbsPhase* jet2A, const egc_GaborParam& gaborParamA,
                     ets_Float2DVec& vecA );

// The same by countA wavelets from startA on, in whose elements the jets may have any length.
float egc_phaseDispRange( const ebs_AbsPhase* jet1A, const ebs_AbsPhase* jet2A, const egc_GaborParam& gaborParamA,
                          int32 startA, int32 countA, ets_Float2DVec& vecA );

// What a correction in radians leaves of a phase difference, from half a turn back to just below half a turn.
inline int16 egc_wrapPhase( ebs_Phase differenceA, float correctionA )
{
    return int16( ( differenceA - egc_phase( correctionA ) ).angle );
}
