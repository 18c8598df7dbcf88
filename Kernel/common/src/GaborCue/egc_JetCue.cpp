/*
 * Compares jets by their magnitudes or by the displacement that their phases tell. Work on
 * magnitudes goes through magnitudeProduct(), which reads elements with and without a phase, so
 * that both kinds of jet can be mixed. sim() is that bare product, and thus a cosine only if both
 * jets were normalized before, while magnitudeSim() divides by the lengths itself. Classes, sizes
 * and ranges are checked before the loops, which check nothing.
 */
#include "egc_JetCue.h"

#include "ebs_Fields.h"
#include "egc_createTrafo.h"
#include "egc_phaseDisp.h"

// The magnitude of an element, which may be all there is of it.
template<class Element>
static auto& magnitude( Element& elementA )
{
    // The other branch must vanish at compile time, as a float has no member. The result is a
    // reference, through which normalize() writes.
    if constexpr( std::is_arithmetic_v<Element> )
        return elementA;
    else
        return elementA.magnitude;
}

// Adds in four places at once, since each addition waits for the one before.
template<class Element1, class Element2>
static float magnitudeProduct( const Element1* jet1A, const Element2* jet2A, int32 countA )
{
    float sums[4] = {};
    int64 i = 0; // int32 may wrap, so that compilers would not take four neighbours at once
    for( ; i + 4 <= countA; i += 4 )
        for( int32 k = 0; k < 4; ++k )
            sums[k] += magnitude( jet1A[i + k] ) * magnitude( jet2A[i + k] );
    // Takes what is left over: of 18 elements the loop above adds 16, and 16 and 17 go to the
    // first sum.
    for( ; i < countA; ++i )
        sums[0] += magnitude( jet1A[i] ) * magnitude( jet2A[i] );
    return ( sums[0] + sums[1] ) + ( sums[2] + sums[3] );
}

// Phases stay as they are.
template<class Element>
static float normalize( Element* jetA, int32 countA )
{
    const float square = magnitudeProduct( jetA, jetA, countA );
    // Magnitudes 3 and 4 have the square 25 and the factor 0.2, and become 0.6 and 0.8. A jet of
    // zeros keeps the factor 1, which avoids a division by zero.
    const float factor = square > 0 ? float( 1 / std::sqrt( double( square ) ) ) : 1;
    for( int32 i = 0; i < countA; ++i )
        magnitude( jetA[i] ) *= factor;
    return square;
}
float egc_normalize( ebs_AbsPhase* jetA, int32 countA )
{
    return normalize( jetA, countA );
}
float egc_normalize( float* jetA, int32 countA )
{
    return normalize( jetA, countA );
}

template<class ElementArr>
void egc_JetCue<ElementArr>::jetFields( ebs_Fields& f )
{
    f( "gabor param ref = ", gaborParam );
    f.word( "size = " );
    // When reading, the jet must get its size before the loop below, which fills the elements in
    // place.
    if( f.reading() )
        jet.size( f.in().count( ebs_leastBytes<typename Elements::value_type> ) );
    else
        f.out().write( jet.size() );
    f.line( "" );
    for( int32 i = 0; i < jet.size(); ++i )
    {
        f.value( f.elements( jet )[i] );
        f.word( " " );
    }
    f.line( "" );
}

void egc_APhCue::fields( ebs_Fields& f )
{
    jetFields( f );
}
void egc_AbsCue::fields( ebs_Fields& f )
{
    jetFields( f );
}

// Returns whether the object was taken. Anything but a jet with phases leaves this one unchanged.
bool egc_AbsCue::convert( const ebs_Object& objectA )
{
    const auto* const cue = ebs_as<egc_APhCue>( &objectA );
    if( cue )
    {
        gaborParam = cue->gaborParam;
        jet.import( cue->jet );
    }
    return cue;
}

ebs_ObjectPtr egc_APhCue::createTrafo( int32 precisionA ) const
{
    return egc_createTrafo( record(), gaborParam, precisionA );
}
ebs_ObjectPtr egc_AbsCue::createTrafo( int32 precisionA ) const
{
    return egc_createTrafo( record(), gaborParam, precisionA );
}

static void checkElements( const char* functionA, int32 sizeA, int32 neededA )
{
    // Only too few elements raise; a longer jet passes.
    if( sizeA < neededA )
        ert_raiseError( "%s: a jet of %i elements where %i are needed", functionA, sizeA, neededA );
}

template<class Cue1, class Cue2>
static float compareMagnitudes( const char* functionA, const Cue1& cue1A, const Cue2& cue2A )
{
    // The first jet sets the count, and what the second has beyond it is ignored. So 12 elements
    // can be compared to 18, but 18 to 12 raises.
    checkElements( functionA, cue2A.jet.size(), cue1A.jet.size() );
    return magnitudeProduct( cue1A.jet.data(), cue2A.jet.data(), cue1A.jet.size() );
}

template<class Cue>
static bool isExactly( const evc_Cue& cueA )
{
    // Equal ids are asked for, so a class derived from Cue is refused too. The static casts in
    // sim() rest on this.
    return cueA.classId().id() == Cue::record().id();
}

float egc_APhCue::sim( const evc_Cue& cueA ) const
{
    const char* const signature = "float egc_APhCue::sim( const evc_Cue& cueA ) const";
    if( isExactly<egc_APhCue>( cueA ) )
        return compareMagnitudes( signature, *this, static_cast<const egc_APhCue&>( cueA ) );
    // The roles swap here: the jet without phases becomes the first one, and its size sets the
    // count.
    if( isExactly<egc_AbsCue>( cueA ) )
        return cueA.sim( *this );
    ert_raiseError( "%s: cannot compare %s to %s", signature, classId().name(), cueA.classId().name() );
}

float egc_AbsCue::sim( const evc_Cue& cueA ) const
{
    const char* const signature = "float egc_AbsCue::sim( const evc_Cue& cueA ) const";
    if( isExactly<egc_AbsCue>( cueA ) )
        return compareMagnitudes( signature, *this, static_cast<const egc_AbsCue&>( cueA ) );
    if( isExactly<egc_APhCue>( cueA ) )
        return compareMagnitudes( signature, *this, static_cast<const egc_APhCue&>( cueA ) );
    ert_raiseError( "%s: cannot compare %s to %s", signature, classId().name(), cueA.classId().name() );
}

float egc_APhCue::disp( const evc_Cue& cueA, ets_Float2DVec& vecA ) const
{
    const char* const signature = "float egc_APhCue::disp( const evc_Cue& cueA, ets_Float2DVec& vecA ) const";
    // Unlike sim(), this accepts classes derived from egc_APhCue as well.
    if( !cueA.isKindOf( record() ) )
        ert_raiseError( "%s: cannot compare %s to %s", signature, classId().name(), cueA.classId().name() );
    const auto& other = static_cast<const egc_APhCue&>( cueA );
    // egc_phaseDisp() gets the bank but no jet sizes, so the shorter jet must have an element for
    // each wavelet.
    checkElements( signature, std::min( jet.size(), other.jet.size() ), gaborParam.size() );
    return egc_phaseDisp( jet.data(), other.jet.data(), gaborParam, vecA );
}

// Checks that both jets have these elements.
static void checkRange( const char* functionA, const egc_APhCue& cue1A, const egc_APhCue& cue2A, int32 startA,
                        int32 countA )
{
    const int32 size = std::min( { cue1A.jet.size(), cue2A.jet.size(), cue1A.gaborParam.size() } );
    // Subtracting keeps clear of the overflow that startA + countA could have, and startA is known
    // not to be negative by then. With 12 elements, 8 from 8 on raise, since only 4 are left.
    if( startA < 0 || countA > size - startA )
        ert_raiseError( "%s: %i elements from %i on are asked for, but jets have %i", functionA, countA, startA, size );
}

float egc_APhCue::magnitudeSim( const egc_APhCue& cueA, int32 startA, int32 countA ) const
{
    checkRange( "float egc_APhCue::magnitudeSim( const egc_APhCue& cueA, int32 startA, int32 countA ) const", *this,
                cueA, startA, countA );
    const ebs_AbsPhase* const jet1 = jet.data() + startA;
    const ebs_AbsPhase* const jet2 = cueA.jet.data() + startA;
    // The lengths are taken over this range alone, because a part of a jet of length 1 is usually
    // shorter than 1. If either part is all zeros, the similarity is 0 instead of a division by
    // zero.
    const double squares = magnitudeProduct( jet1, jet1, countA ) * magnitudeProduct( jet2, jet2, countA );
    return squares > 0 ? float( magnitudeProduct( jet1, jet2, countA ) / std::sqrt( squares ) ) : 0;
}

float egc_APhCue::disp( const egc_APhCue& cueA, int32 startA, int32 countA, ets_Float2DVec& vecA ) const
{
    checkRange( "float egc_APhCue::disp( const egc_APhCue& cueA, int32 startA, int32 countA, ets_Float2DVec& vecA ) "
                "const",
                *this, cueA, startA, countA );
    // The jets are handed over from their first element, with startA beside them, since the
    // wavelets in gaborParam are counted by the same index.
    return egc_phaseDispRange( jet.data(), cueA.jet.data(), gaborParam, startA, countA, vecA );
}
