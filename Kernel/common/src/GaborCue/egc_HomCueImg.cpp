/*
 * Builds a picture-sized image of jets from a spectrum and looks jets up in it. create() makes a
 * Response for each wavelet, which filters the spectrum once, and then walks the rows: next()
 * gives a value and a slope at each pixel of the response, and the slope carries the value across
 * the pixels between. Each finished jet is normalized in place. For reading, nearest() picks the
 * jet of the rounded position, and the cue() for jets with phases also turns them by the fraction
 * left over.
 */
#include "egc_HomCueImg.h"

#include "ebs_Fields.h"
#include "egc_extractCues.h"
#include "egc_Math.h"
#include "eim_AbsPhaseImage.h"

// Responses are smaller than the picture by a power of two. Between their pixels, magnitudes go in a straight line and
// phases the shorter way round.
static float between( float fromA, float toA, int32 stepA, int32 exponentA )
{
    // Step 2 with exponent 3 gives 2 / 8, a weight of 0.25 for toA.
    const float weight = float( stepA ) / float( 1 << exponentA );
    return ( 1 - weight ) * fromA + weight * toA;
}
static ebs_AbsPhase between( const ebs_AbsPhase& fromA, const ebs_AbsPhase& toA, int32 stepA, int32 exponentA )
{
    // The cast to int16 makes the difference signed and at most half a turn: from 65000 to 500 it
    // is 1036, not -64500. With exponent 2 that is 259 for each step.
    const int32 turn = int16( ( toA.phase - fromA.phase ).angle ) >> exponentA;
    return { between( fromA.magnitude, toA.magnitude, stepA, exponentA ), fromA.phase + ebs_Phase( turn * stepA ) };
}

// What is added from pixel to pixel. The waves that the response lacks come back here.
static float slope( float fromA, float toA, int32 exponentA, ebs_Phase )
{
    return ( toA - fromA ) / float( 1 << exponentA );
}
static ebs_AbsPhase slope( const ebs_AbsPhase& fromA, const ebs_AbsPhase& toA, int32 exponentA, ebs_Phase waveA )
{
    const int32 turn = int16( ( toA.phase - fromA.phase ).angle ) >> exponentA;
    return { slope( fromA.magnitude, toA.magnitude, exponentA, waveA ), waveA + ebs_Phase( turn ) };
}

static void add( float& valueA, float slopeA )
{
    valueA += slopeA;
}
static void add( ebs_AbsPhase& valueA, const ebs_AbsPhase& slopeA )
{
    valueA.magnitude += slopeA.magnitude;
    valueA.phase = valueA.phase + slopeA.phase;
}
// Magnitudes have no phase to turn; this overload lets Response call turn() for both kinds of
// element.
static void turn( float&, ebs_Phase ) {}
static void turn( ebs_AbsPhase& valueA, ebs_Phase phaseA )
{
    valueA.phase = valueA.phase + phaseA;
}

namespace
{

// The response of one wavelet, read from left to right along a row of the picture.
template<class Element>
class Response
{
public:
    // For a picture of 64 and a kernel of 8, exponentE is 6 - 3 = 3, so one pixel of the response
    // stands for 8 of the picture.
    Response( const egc_FrqTrafo& trafoA, int32 indexA, const eim_ComplexImage& spectrumA )
        : kOffsetE( trafoA.kernel( indexA ).kOffset() ), pictureWidthE( trafoA.width() ),
          exponentE( egc_log2( trafoA.width() ) - trafoA.kernel( indexA ).widthExp() )
    {
        trafoA.filter( indexA, spectrumA, imageE );
    }

    int32 step() const { return 1 << exponentE; } // the pixels of the picture in one of the response

    void beginRow( int32 yA )
    {
        yE = yA;
        xE = 0;
        nextE = column( 0 );
        // Rows count downwards while the y axis of k points up, so the wave runs backwards.
        // kOffsetE.y is a whole number of steps of 2 pi / width, so adding the width adds whole
        // turns: with 5 steps, row 16 of 64 gives 3.75 turns, the same phase as -1.25.
        waveE = egc_phase( float( pictureWidthE - yA ) * kOffsetE.y );
    }
    // Needs beginRow() first and then one call for every step() pixels. The slope is what to add
    // per pixel until the next call.
    void next( Element& valueA, Element& slopeA )
    {
        valueA = nextE;
        xE = ( xE + 1 ) & ( imageE.width() - 1 );
        nextE = column( xE );
        slopeA = slope( valueA, nextE, exponentE, egc_phase( kOffsetE.x ) );
        // This must follow slope(), which compares both ends without the wave and adds the wave's
        // share per pixel itself.
        turn( valueA, waveE );
        waveE = waveE + egc_phase( float( step() ) * kOffsetE.x );
    }

private:
    Element column( int32 xA ) const
    {
        // The mask relies on a width that is a power of two and leads from the last row back to
        // the first. With a step of 8 and a response of 8, picture row 61 lies in row 7, five
        // eighths of the way to row 0.
        const int32 y = yE >> exponentE, below = ( y + 1 ) & ( imageE.width() - 1 );
        return between( imageE.row( y )[xA], imageE.row( below )[xA], yE & ( step() - 1 ), exponentE );
    }

    std::conditional_t<std::is_same_v<Element, float>, eim_FloatImage, eim_AbsPhaseImage> imageE;
    ets_Float2DVec kOffsetE;
    int32 pictureWidthE;
    int32 exponentE;
    int32 xE = 0;
    int32 yE = 0;
    Element nextE;
    ebs_Phase waveE;
};

} // namespace

template<class CueArr>
void egc_HomCueImg<CueArr>::init( int32 widthA, int32 heightA, const egc_GaborParam& gaborParamA )
{
    // The product is taken in 64 bits so that the array can refuse too many pixels before width
    // and height change.
    cueArrE.init( int64( widthA ) * heightA, gaborParamA );
    widthE = widthA;
    heightE = heightA;
}

template<class CueArr>
void egc_HomCueImg<CueArr>::create( const egc_GaborParam& gaborParamA, const egc_FrqTrafo& trafoA,
                                    const eim_ComplexImage& spectrumA )
{
    using Element = typename CueArr::Element;
    const int32 size = gaborParamA.size();
    // The size is checked before the costly filtering: 40 wavelets at width 64 make 163840
    // elements.
    egc_checkTrafo( int64( sizeof( Element ) ) * size * trafoA.width() * trafoA.width() );
    std::vector<Response<Element>> responses;
    responses.reserve( size );
    int32 smallestStep = trafoA.width();
    for( int32 i = 0; i < size; ++i )
    {
        responses.emplace_back( trafoA, i, spectrumA );
        smallestStep = std::min( smallestStep, responses[i].step() );
    }

    init( trafoA.width(), trafoA.width(), gaborParamA );
    std::vector<Element> values( size ), slopes( size );
    Element* jet = cueArrE.jet( 0 );
    for( int32 y = 0; y < heightE; ++y )
    {
        for( Response<Element>& response : responses )
            response.beginRow( y );
        for( int32 x = 0; x < widthE; ++x, jet += size )
        {
            // Steps are powers of two, so between multiples of the smallest one no response has a
            // new pixel. At x = 0 all of them have one, which sets values and slopes before their
            // first use.
            if( x % smallestStep == 0 )
                for( int32 i = 0; i < size; ++i )
                    if( x % responses[i].step() == 0 )
                        responses[i].next( values[i], slopes[i] );
            for( int32 i = 0; i < size; ++i )
            {
                jet[i] = values[i];
                // The sum runs on until next() sets a fresh value, so rounding errors do not pile
                // up along the whole row.
                add( values[i], slopes[i] );
            }
            egc_normalize( jet, size );
        }
    }
}

template<class CueArr>
const typename egc_HomCueImg<CueArr>::Cue& egc_HomCueImg<CueArr>::nearest( float xA, float yA ) const
{
    if( cueArrE.count() == 0 )
        ert_raiseError( "%s: an empty cue image has no cues", classId().name() );
    // Jets lie row by row, so the wrapped row times the width plus the wrapped column is the
    // index.
    return cueArrE.cue( egc_wrap( ebs_round( yA ), heightE ) * widthE + egc_wrap( ebs_round( xA ), widthE ) );
}

template<class CueArr>
void egc_HomCueImg<CueArr>::checkJets( ebs_Fields& f ) const
{
    // nearest() relies on this when it turns a pixel into the index of a jet.
    f.check( widthE >= 0 && heightE >= 0 && int64( widthE ) * heightE == cueArrE.count(),
             "the cues are not those of so many pixels" );
}

void egc_APhHomCueImg::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "width =   ", widthE );
    f( "height =  ", heightE );
    f( "cue arr = ", cueArrE );
    checkJets( f );
}
void egc_AbsHomCueImg::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "width =       ", widthE );
    f( "height =      ", heightE );
    f( "cue arr = ", cueArrE );
    checkJets( f );
}

const egc_APhCue& egc_APhHomCueImg::cue( float xA, float yA ) const
{
    const egc_APhCue& cue = nearest( xA, yA );
    // The fraction moves phases and leaves magnitudes alone: at x = 10.25, a k.x of pi / 2 adds pi
    // / 8. The part of y is subtracted below because the y axis of k points up.
    const float x = xA - std::nearbyint( xA ), y = yA - std::nearbyint( yA );
    if( x == 0 && y == 0 )
        return cue;
    egc_APhCue& moved = *movedCueE;
    // The view from nearest() points into the array, so the phases are turned in a copy and the
    // stored jets stay as they are.
    moved = cue;
    for( int32 i = 0; i < moved.jet.size(); ++i )
    {
        const ets_Float2DVec& k = cue.gaborParam.kArr()[i];
        turn( moved.jet[i], egc_phase( x * k.x - y * k.y ) );
    }
    return moved;
}

evc_CueCollection& egc_APhHomCueImg::extractCues( const ege_Cluster2D&, evc_CueCollection& ) const
{
    ert_raiseNotImplementedError( "evc_CueCollection& egc_APhHomCueImg::extractCues( const ege_Cluster2D& clusterA, "
                                  "evc_CueCollection& outCueCollectionA ) const: function is not implemented" );
}

evc_CueCollection& egc_AbsHomCueImg::extractCues( const ege_Cluster2D& clusterA,
                                                  evc_CueCollection& outCueCollectionA ) const
{
    return egc_extractCues<egc_AbsHomCueArr>( *this, cueArrE.gaborParam(), clusterA, outCueCollectionA );
}

void egc_APhHomTrf::fields( ebs_Fields& f )
{
    trfFields( f );
}
void egc_AbsHomTrf::fields( ebs_Fields& f )
{
    trfFields( f );
}

// As the member templates are defined here, each array type that an image is built on needs its
// own line.
template class egc_HomCueImg<egc_APhHomCueArr>;
template class egc_HomCueImg<egc_AbsHomCueArr>;
