#include "vfr_GroupCue.h"

#include "ebs_Fields.h"
#include "ebs_FloatArr.h"

#include <cmath>
#include <numeric>

void vfr_GroupCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "cue arr = ", cueArr );
}

float vfr_GroupCue::sim( const evc_Cue& cueA ) const
{
    const auto* const group = ebs_as<vfr_GroupCue>( &cueA );
    float best = 0;
    for( int32 i = 0; i < count(); ++i )
        for( int32 j = 0; j < ( group ? group->count() : 1 ); ++j )
            best = std::max( best, cue( i ).sim( group ? group->cue( j ) : cueA ) );
    return best;
}

void vfr_GroupRelator::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "sim type = ", simTypeE );
    if( version > 100 )
        f( "neg sim handling = ", negSimHandlingE );
    else if( version == 100 )
    {
        int32 subDim = 0;
        f( "sub dim =", subDim );
    }
    f( "sub relator = ", subRelatorE );
}

float vfr_GroupRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    const auto *const group1 = ebs_as<vfr_GroupCue>( &cue1A ), *const group2 = ebs_as<vfr_GroupCue>( &cue2A );
    if( !group1 && !group2 )
        return subRelatorE ? subRelatorE.object<evc_Relator>().sim( cue1A, cue2A ) : cue1A.sim( cue2A );
    ebs_FloatArr sims;
    sims.size( group1 ? group1->count() : group2->count() );
    for( int32 i = 0; i < sims.size(); ++i )
        sims[i] = group1 ? sim( group1->cue( i ), cue2A ) : sim( cue1A, group2->cue( i ) );
    return combined( sims );
}

// The mean of a function of the similarities; 0 unless it is above that.
template<class Power>
static float meanOf( const ebs_FloatArr& simsA, const Power& powerA )
{
    const float sum = std::accumulate( simsA.begin(), simsA.end(), 0.0f,
                                       [&]( float sumA, float simA ) { return float( sumA + powerA( simA ) ); } );
    return sum > 0 ? sum / float( simsA.size() ) : 0;
}

float vfr_GroupRelator::meanOfPositive( const ebs_FloatArr& simsA ) const
{
    ebs_FloatArr positive;
    for( const float sim : simsA )
        if( sim >= 0 )
            positive.append( sim );
    return positive.size() ? meanOf( positive, []( float simA ) { return simA; } ) : -1;
}

float vfr_GroupRelator::combined( const ebs_FloatArr& simsA ) const
{
    if( negSimHandlingE && simTypeE != vfr_GS_AVG && simTypeE != vfr_GS_MAX )
        ert_raiseError( "%s:\n neg sim handling not implemented for %s",
                        "float vfr_GroupRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const",
                        ebs_names( simTypeE ).name( simTypeE ) );
    switch( simTypeE )
    {
    case vfr_GS_AVG:
        return negSimHandlingE ? meanOfPositive( simsA ) : meanOf( simsA, []( float simA ) { return simA; } );
    case vfr_GS_RMS:
        return float( std::sqrt( double( meanOf( simsA, []( float simA ) { return simA * simA; } ) ) ) );
    case vfr_GS_RMC:
        return float( std::pow( double( meanOf( simsA, []( float simA ) { return std::pow( double( simA ), 3.0 ); } ) ),
                                0.3333 ) );
    case vfr_GS_MAX:
        return simsA.size() ? simsA.max() : 0;
    case vfr_GS_MED:
        return simsA.size() ? simsA.quantile( 0.5 ) : 0;
    }
    return 0;
}
