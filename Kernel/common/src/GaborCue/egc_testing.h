#pragma once

#include "egc_HomCueArr.h"
#include "egc_Math.h"
#include "eim_testing.h"

#include <vector>

// What tests and benchmarks of wavelets share.
namespace egc_testing
{

inline egc_GaborParam bank( int32 levelsA = 5, int32 directionsA = 8, double precisionA = 2 )
{
    egc_GaborParam gaborParam;
    gaborParam.init( levelsA, directionsA, M_PI / 2, std::sqrt( 0.5 ), 2 * M_PI, precisionA );
    return gaborParam;
}

// Any jet of a bank, and the same at another place.
inline egc_APhCue jet( const egc_GaborParam& gaborParamA, uint32 seedA )
{
    egc_APhCue cue;
    cue.gaborParam = gaborParamA;
    cue.jet.size( gaborParamA.size() );
    for( ebs_AbsPhase& element : cue.jet )
    {
        seedA = seedA * 1664525 + 1013904223;
        element = { 0.5f + float( seedA >> 24 ) / 256, ebs_Phase( int32( seedA >> 8 ) ) };
    }
    cue.normalize();
    return cue;
}

inline egc_APhCue moved( const egc_APhCue& cueA, const ets_Float2DVec& vecA )
{
    egc_APhCue cue = cueA;
    for( int32 i = 0; i < cue.jet.size(); ++i )
    {
        const ets_Float2DVec& k = cue.gaborParam.kArr()[i];
        cue.jet[i].phase = cue.jet[i].phase - egc_phase( vecA.x * k.x - vecA.y * k.y );
    }
    return cue;
}

inline egc_APhHomCueArr arrOfJets( const std::vector<egc_APhCue>& jetsA )
{
    egc_APhHomCueArr arr;
    arr.init( int64( jetsA.size() ), jetsA.empty() ? bank() : jetsA[0].gaborParam );
    for( int32 i = 0; i < arr.count(); ++i )
        arr.setCue( i, jetsA[size_t( i )] );
    return arr;
}

// With that precision, kernels hold nearly all of the wavelets.
constexpr double wholeWavelets = 5;

// A picture of waves that go on across the edges.
inline eim_ByteImage waves( int32 sizeA )
{
    const double turn = 2 * M_PI / 64;
    const auto grey = [=]( int32 xA, int32 yA )
    {
        return 128 + 30 * std::cos( turn * ( 2 * xA + yA ) ) + 30 * std::sin( turn * ( 3 * xA - 5 * yA ) ) +
               25 * std::cos( turn * ( 9 * xA + 8 * yA ) ) + 20 * std::sin( turn * ( xA - 12 * yA ) );
    };
    return eim_testing::picture( sizeA, sizeA, grey );
}

} // namespace egc_testing
