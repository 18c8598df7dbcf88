#include "egc_APhBunchCue.h"

#include "ebs_Fields.h"
#include "ebs_Sort.h"
#include "egc_createTrafo.h"

void egc_APhBunchCue::fields( ebs_Fields& f )
{
    Base::fields( f );
    f.version( record(), 100 );
}

bool egc_APhBunchCue::convert( const ebs_Object& objectA )
{
    const auto* const arr = ebs_as<egc_APhHomCueArr>( &objectA );
    if( arr )
        Base::operator=( *arr );
    return arr;
}

float egc_APhBunchCue::sim( const evc_Cue& cueA ) const
{
    if( !ebs_as<egc_APhCue>( &cueA ) && !ebs_as<egc_AbsCue>( &cueA ) )
        ert_raiseError( "float egc_APhBunchCue::sim( const evc_Cue& cueA ) const: cannot compute similarity to cueA "
                        "'%s'",
                        cueA.classId().name() );
    float best = 0;
    for( int32 i = 0; i < count(); ++i )
        best = std::max( best, cue( i ).sim( cueA ) );
    return best;
}

float egc_APhBunchCue::disp( const evc_Cue& cueA, ets_Float2DVec& vecA ) const
{
    const auto* const cue = ebs_as<egc_APhCue>( &cueA );
    if( !cue )
        ert_raiseError( "float egc_APhBunchCue::disp( const evc_Cue& cueA, ets_Float2DVec& vecA ) const: cannot "
                        "compute disparity to cueA '%s'",
                        cueA.classId().name() );
    return bestDisp( *cue, vecA );
}

// The first of the greatest similarities that dispA gives, and where it is.
template<class Disp>
static float bestOf( int32 countA, ets_Float2DVec& vecA, const Disp& dispA )
{
    float best = 0;
    vecA = ets_Float2DVec( 0, 0 );
    for( int32 i = 0; i < countA; ++i )
    {
        ets_Float2DVec vec;
        const float sim = dispA( i, vec );
        if( !( sim > best ) )
            continue;
        best = sim;
        vecA = vec;
    }
    return best;
}

float egc_APhBunchCue::bestDisp( const egc_APhCue& cueA, ets_Float2DVec& vecA ) const
{
    return bestOf( count(), vecA,
                   [&]( int32 indexA, ets_Float2DVec& outA ) { return cue( indexA ).disp( cueA, outA ); } );
}

float egc_APhBunchCue::bestDisp( const egc_APhCue& cueA, int32 startA, int32 countA, ets_Float2DVec& vecA ) const
{
    return bestOf( count(), vecA,
                   [&]( int32 indexA, ets_Float2DVec& outA )
                   { return cue( indexA ).disp( cueA, startA, countA, outA ); } );
}

// Sorts the members by the similarities in simArrA. Returns how many of them that share is.
static int32 rank( float fractionA, ebs_FloatArr& simArrA, ebs_IntArr& indexArrA )
{
    const int32 count = simArrA.size();
    indexArrA.size( count );
    indexArrA.fillIndex();
    ebs_sort( ebs_IndexedKeys<float>{ simArrA.data(), indexArrA.data() }, count, ebs_DESCENDING );
    return std::min( std::max( ebs_round( float( count ) * fractionA ), 1 ), count );
}

float egc_APhBunchCue::fractionDisp( const egc_APhCue& cueA, float fractionA, ets_Float2DVec& vecA,
                                     ebs_FloatArr& simArrA, ebs_IntArr& indexArrA ) const
{
    simArrA.size( count() );
    for( int32 i = 0; i < count(); ++i )
        simArrA[i] = cue( i ).sim( cueA );
    return bestOf( rank( fractionA, simArrA, indexArrA ), vecA,
                   [&]( int32 rankA, ets_Float2DVec& outA ) { return cue( indexArrA[rankA] ).disp( cueA, outA ); } );
}

float egc_APhBunchCue::fractionDisp( const egc_APhCue& cueA, float fractionA, int32 startA, int32 countA,
                                     ets_Float2DVec& vecA, ebs_FloatArr& simArrA, ebs_IntArr& indexArrA ) const
{
    simArrA.size( count() );
    for( int32 i = 0; i < count(); ++i )
        simArrA[i] = cue( i ).magnitudeSim( cueA, startA, countA );
    return bestOf( rank( fractionA, simArrA, indexArrA ), vecA,
                   [&]( int32 rankA, ets_Float2DVec& outA )
                   { return cue( indexArrA[rankA] ).disp( cueA, startA, countA, outA ); } );
}

void egc_APhBunchCueArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "gabor param =    ", gaborParamE );
    f( "bunch size arr = ", bunchSizeArrE );
    int32 count = int32( bunchesE.size() );
    f( "number of cues = ", count );
    f.check( count == bunchSizeArrE.size(), "there are not as many cues as bunch sizes" );
    if( f.reading() )
        bunchesE.resize( size_t( count ) );
    for( int32 i = 0; i < count; ++i )
    {
        ebs_AbsPhaseArr& bunch = bunchesE[size_t( i )];
        f.value( bunch );
        f.check( bunchSizeArrE[i] >= 0 && int64( bunchSizeArrE[i] ) * gaborParamE.size() == bunch.size(),
                 "the elements are not those of so many jets" );
    }
}

ebs_ObjectPtr egc_APhBunchCueArr::createTrafo( int32 precisionA ) const
{
    return egc_createTrafo( egc_APhCue::record(), gaborParamE, precisionA );
}

void egc_APhBunchCueArr::setup( int32 countA, const egc_GaborParam& gaborParamA )
{
    gaborParamE = gaborParamA;
    bunchSizeArrE.size( countA );
    bunchSizeArrE.fill( 0 );
    bunchesE.assign( size_t( bunchSizeArrE.size() ), ebs_AbsPhaseArr() );
    viewE.clear();
}

void egc_APhBunchCueArr::setCue( int32 indexA, const egc_APhHomCueArr& bunchA )
{
    if( bunchA.gaborParam().size() != gaborParamE.size() )
        ert_raiseError( "egc_APhBunchCueArr: a bunch of jets of %i elements cannot join those of %i",
                        bunchA.gaborParam().size(), gaborParamE.size() );
    bunchSizeArrE[indexA] = bunchA.count();
    bunchesE[size_t( indexA )] = bunchA.elements();
}

const egc_APhBunchCue& egc_APhBunchCueArr::cue( int32 indexA ) const
{
    egc_APhBunchCue& view = *viewE;
    if( view.gaborParam().size() != gaborParamE.size() )
        view.init( 0, gaborParamE );
    view.attach( bunchSizeArrE[indexA], bunchesE[size_t( indexA )].data() );
    return view;
}
