/*
 * Holds jets of one bank as a single run of elements, so that jet i starts at i times the size of
 * the bank. init() sets the bank and the count before setCue() fills in jets, and cue() lends out
 * one view that points into the run. Jets with phases can also be borrowed through attach(), or
 * converted to jets of magnitudes.
 */
#include "egc_HomCueArr.h"

#include "ebs_Fields.h"
#include "egc_createTrafo.h"

template<class Cue>
void egc_HomCueArr<Cue>::init( int64 countA, const egc_GaborParam& gaborParamA )
{
    // This keeps count times size within int32: with 40 elements, 53687091 jets at most. For an
    // empty bank the divisor is 1 instead of 0.
    const int64 most = std::numeric_limits<int32>::max() / std::max( gaborParamA.size(), 1 );
    if( countA < 0 || countA > most )
        ert_raiseError( "%s: cannot hold %lli jets of %i elements", classId().name(), countA, gaborParamA.size() );
    gaborParamE = gaborParamA;
    countE = int32( countA );
    elementsE.size( countE * gaborParamA.size() );
    // cue() compares banks by size alone, so a view left from a bank of 2 by 3 wavelets would pass
    // for one of 3 by 2.
    viewE.clear();
}

template<class Cue>
void egc_HomCueArr<Cue>::setCue( int32 indexA, const Cue& cueA )
{
    checkJet( cueA.jet.size() );
    std::copy_n( cueA.jet.data(), cueA.jet.size(), jet( indexA ) );
}

template<class Cue>
void egc_HomCueArr<Cue>::checkJet( int32 sizeA ) const
{
    if( sizeA != gaborParamE.size() )
        ert_raiseError( "%s: a jet of %i elements cannot join jets of %i", classId().name(), sizeA,
                        gaborParamE.size() );
}

template<class Cue>
const Cue& egc_HomCueArr<Cue>::cue( int32 indexA ) const
{
    Cue& view = *viewE;
    if( view.gaborParam.size() != gaborParamE.size() )
        view.gaborParam = gaborParamE;
    view.jet.borrow( jet( indexA ), gaborParamE.size() );
    return view;
}

template<class Cue>
ebs_ObjectPtr egc_HomCueArr<Cue>::createTrafo( int32 precisionA ) const
{
    return egc_createTrafo( Cue::record(), gaborParamE, precisionA );
}

template<class Cue>
void egc_HomCueArr<Cue>::arrFields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "gabor param = ", gaborParamE );
    f( "number of cues = ", countE );
    f.line( "cue data:" );
    f.value( elementsE );
    // The product alone would accept 1000 jets of an empty bank, as 1000 * 0 equals 0 elements;
    // the bound on the count stops them.
    f.check( countE >= 0 && countE <= elementsE.size() && int64( countE ) * gaborParamE.size() == elementsE.size(),
             "the elements are not those of so many cues" );
}

void egc_APhHomCueArr::fields( ebs_Fields& f )
{
    arrFields( f );
}
void egc_AbsHomCueArr::fields( ebs_Fields& f )
{
    arrFields( f );
}

void egc_APhHomCueArr::free()
{
    // The bank stays, so attach() still knows the length of a jet afterwards.
    countE = 0;
    elementsE.clear();
}

void egc_APhHomCueArr::attach( int32 countA, const ebs_AbsPhase* blockA )
{
    countE = countA;
    elementsE.borrow( blockA, countA * gaborParamE.size() );
}

void egc_AbsHomCueArr::setCue( int32 indexA, const egc_APhCue& cueA )
{
    checkJet( cueA.jet.size() );
    std::transform( cueA.jet.begin(), cueA.jet.end(), jet( indexA ),
                    []( const ebs_AbsPhase& elementA ) { return elementA.magnitude; } );
}

bool egc_AbsHomCueArr::convert( const ebs_Object& objectA )
{
    const auto* const arr = ebs_as<egc_APhHomCueArr>( &objectA );
    if( arr )
    {
        init( arr->count(), arr->gaborParam() );
        elementsE.import( arr->elements() );
    }
    return arr;
}

// The member templates are defined here and not in the header, so each kind of cue in use needs a
// line.
template class egc_HomCueArr<egc_APhCue>;
template class egc_HomCueArr<egc_AbsCue>;
