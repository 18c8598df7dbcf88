/*
 * Keeps one response image per wavelet, which may be coarser than the picture, and puts a jet
 * together only when cue() asks for it. create() filters the spectrum into the responses; for
 * phases it also adds the wave that each of them lacks, on which blending relies later. cue()
 * turns a position into fixed point, assemble() finds the four pixels around it in each response,
 * and blend() interpolates between them. The jet is built in cueE and returned by reference, so a
 * later call may overwrite it. Masks and shifts need square images with a power of two as width.
 */
#include "egc_PyrCueImg.h"

#include "ebs_Fields.h"
#include "egc_extractCues.h"
#include "egc_Math.h"

// With 8 bits, the position 3.5 is 896.
static constexpr int32 fractionBits = 8; // of a position
// Keeps widthE << fractionBits at 1 << 28 or less, which fits an int32.
static constexpr int32 largestWidth = 1 << 20;

namespace
{

// The pixels of a response around a place, which is so far right of and below the first of them. The distance to the
// next pixel is a power of two.
template<class Element>
struct Surroundings
{
    Element topLeft, topRight, bottomLeft, bottomRight;
    int32 x, y;
    // Counts the fraction bits too: pixels of a response that are 4 picture pixels apart have 2 +
    // 8 = 10.
    int32 exponent;
};

} // namespace

static float blend( const Surroundings<float>& magnitudesA )
{
    const auto& [topLeft, topRight, bottomLeft, bottomRight, restX, restY, exponent] = magnitudesA;
    // Both lie from 0 to just below 1: a rest of 256 at exponent 10 is 0.25.
    const float x = float( restX ) / float( 1 << exponent ), y = float( restY ) / float( 1 << exponent );
    return ( ( 1 - x ) * topLeft + x * topRight ) * ( 1 - y ) + ( ( 1 - x ) * bottomLeft + x * bottomRight ) * y;
}

// The phase that many pixels from the first one on the way to the second, which are 2^exponentA pixels apart. A wave
// goes through, which the shorter way round is measured against.
static ebs_Phase between( ebs_Phase firstA, ebs_Phase secondA, ebs_Phase waveA, int32 pixelsA, int32 exponentA )
{
    // The cast wraps the difference to half a turn either way. With a wave of 10000 per pixel,
    // phases 0 and 41000 and 4 pixels between them, 1000 is left, which is 250 per pixel, so the
    // first pixel on has 10250. Without the wave, 41000 would be taken for a turn backwards.
    const int32 rest = int16( secondA.angle - firstA.angle - waveA.angle * ( 1 << exponentA ) );
    return ebs_Phase( firstA.angle + ( ( rest >> exponentA ) + waveA.angle ) * pixelsA );
}

static ebs_AbsPhase blend( const Surroundings<ebs_AbsPhase>& pixelsA, const ets_Float2DVec& kOffsetA )
{
    const auto& [topLeft, topRight, bottomLeft, bottomRight, x, y, exponent] = pixelsA;
    const int32 levels = exponent - fractionBits;
    // Phases go by whole pixels. The vertical way is counted from the bottom row up, as kOffset
    // does: one pixel below the top of a gap of 4, up is 3.
    const int32 right = x >> fractionBits, up = ( 1 << levels ) - ( y >> fractionBits );
    const ebs_Phase waveX = egc_phase( kOffsetA.x ), waveY = egc_phase( kOffsetA.y );
    // Goes up both sides first, then across from left to right.
    const ebs_Phase leftPhase = between( bottomLeft.phase, topLeft.phase, waveY, up, levels );
    const ebs_Phase rightPhase = between( bottomRight.phase, topRight.phase, waveY, up, levels );
    return { blend( Surroundings<float>{ topLeft.magnitude, topRight.magnitude, bottomLeft.magnitude,
                                         bottomRight.magnitude, x, y, exponent } ),
             between( leftPhase, rightPhase, waveX, right, levels ) };
}

template<class Image, class Cue>
template<class Blend>
const Cue& egc_PyrCueImg<Image, Cue>::assemble( int32 xA, int32 yA, const Blend& blendA ) const
{
    // Must come before egc_wrap(), which would divide by the width 0.
    if( widthE == 0 )
        ert_raiseError( "%s: an empty cue image has no cues", classId().name() );
    Cue& cue = *cueE;
    // The cached jet keeps its bank from call to call. A differing size shows that it is fresh, as
    // after init().
    if( cue.jet.size() != gaborParamE.size() )
    {
        cue.gaborParam = gaborParamE;
        cue.jet.size( gaborParamE.size() );
    }
    // The picture is square, so widthE wraps y as well. In one 128 wide, x = -256 becomes 32512,
    // which is pixel 127.
    const int32 x = egc_wrap( xA, widthE << fractionBits ), y = egc_wrap( yA, widthE << fractionBits );
    for( int32 i = 0; i < cue.jet.size(); ++i )
    {
        const Image& image = imagesE[i];
        // A response 32 wide of a picture 128 wide gives 2 + 8 = 10.
        const int32 exponent = egc_log2( widthE / image.width() ) + fractionBits;
        // With a power of two as width, masking replaces the division: in a response 32 wide, the
        // right neighbour of pixel 31 is 32 & 31 = 0, on the opposite side.
        const int32 rest = ( 1 << exponent ) - 1, last = image.width() - 1;
        const int32 left = x >> exponent, right = ( left + 1 ) & last;
        const auto* const top = image.row( y >> exponent );
        const auto* const bottom = image.row( ( ( y >> exponent ) + 1 ) & last );
        cue.jet[i] = blendA( i, { top[left], top[right], bottom[left], bottom[right], x & rest, y & rest, exponent } );
    }
    // The responses are stored as filtered; only here does the jet get the length 1 that sim()
    // counts on.
    cue.normalize();
    return cue;
}

const egc_APhCue& egc_APhPyrCueImg::cue( float xA, float yA ) const
{
    // Rounds before scaling, so the position has no fraction, which the blending of phases would
    // drop anyway.
    return assemble( ebs_round( xA ) * ( 1 << fractionBits ), ebs_round( yA ) * ( 1 << fractionBits ),
                     [this]( int32 indexA, const Surroundings<ebs_AbsPhase>& pixelsA )
                     { return blend( pixelsA, kOffsetArrE[indexA] ); } );
}

const egc_AbsCue& egc_AbsPyrCueImg::cue( float xA, float yA ) const
{
    const auto position = [this]( float valueA )
    {
        const int32 pixel = 1 << fractionBits;
        // A position of 2.6 becomes 666 with sub pixel precision, and 3 * 256 = 768 without.
        return subPixelPrecisionE ? ebs_round( valueA * pixel ) : ebs_round( valueA ) * pixel;
    };
    return assemble( position( xA ), position( yA ),
                     []( int32, const Surroundings<float>& pixelsA ) { return blend( pixelsA ); } );
}

template<class Image, class Cue>
void egc_PyrCueImg<Image, Cue>::init( int32 widthA, int32 heightA, const egc_GaborParam& gaborParamA )
{
    if( !gaborParamA.isSorted() )
        ert_raiseError( "void %s::init( int32 widthA, int32 heightA, const egc_GaborParam& gaborParamA ): gabor "
                        "parameters must be sorted for this cue image",
                        classId().name() );
    widthE = widthA;
    heightE = heightA;
    gaborParamE = gaborParamA;
    imagesE.resize( gaborParamA.size() );
    // Without this, a new bank of the same size would go unnoticed in assemble(), and jets would
    // still carry the old one.
    cueE.clear();
}

template<class Image, class Cue>
void egc_PyrCueImg<Image, Cue>::create( const egc_GaborParam& gaborParamA, const egc_FrqTrafo& trafoA,
                                        const eim_ComplexImage& spectrumA )
{
    init( trafoA.width(), trafoA.width(), gaborParamA );
    for( int32 i = 0; i < gaborParamA.size(); ++i )
        trafoA.filter( i, spectrumA, imagesE[i] );
}

// Gives the response back the waves that it lacks, as they are at its pixels in the picture.
static void addWaves( eim_AbsPhaseImage& imageA, const ets_Float2DVec& kOffsetA, int32 pictureWidthA )
{
    const int32 width = imageA.width();
    // The picture pixels from one response pixel to the next, as 128 / 32 = 4.
    const float step = float( pictureWidthA / width );
    const ebs_Phase stepX = egc_phase( step * kOffsetA.x );
    for( int32 y = 0; y < width; ++y )
    {
        // Rows are counted from below, so the phase grows upwards, in the same sense as in
        // blend(). Each row starts afresh, and stepX moves the wave on along it.
        ebs_Phase wave = egc_phase( float( width - y ) * step * kOffsetA.y );
        for( int32 x = 0; x < width; ++x, wave = wave + stepX )
            imageA.row( y )[x].phase = imageA.row( y )[x].phase + wave;
    }
}

void egc_APhPyrCueImg::create( const egc_GaborParam& gaborParamA, const egc_FrqTrafo& trafoA,
                               const eim_ComplexImage& spectrumA )
{
    // Has to come first: it makes the responses and sets widthE, which addWaves() needs.
    egc_PyrCueImg::create( gaborParamA, trafoA, spectrumA );
    kOffsetArrE.size( gaborParamA.size() );
    for( int32 i = 0; i < gaborParamA.size(); ++i )
    {
        // Kept for blend(), which must measure phases against the very wave added here.
        kOffsetArrE[i] = trafoA.kernel( i ).kOffset();
        addWaves( imagesE[i], kOffsetArrE[i], widthE );
    }
}

static bool isPowerOf2( int32 valueA )
{
    // Subtracting 1 flips the lowest set bit and those below it: 64 & 63 is 0, but 96 & 95 is 64.
    return valueA > 0 && ( valueA & ( valueA - 1 ) ) == 0;
}

template<class Image, class Cue>
void egc_PyrCueImg<Image, Cue>::imageFields( ebs_Fields& f )
{
    f.line( "float image arr:" );
    if( f.reading() )
    {
        f.in().covers( gaborParamE.size(), ebs_leastBytes<Image> );
        // The size and the bank were read by fields() before. This makes one image per wavelet for
        // the loop to fill, and raises if the bank is not sorted.
        init( widthE, heightE, gaborParamE );
    }
    for( Image& image : imagesE )
    {
        f.value( image );
        // assemble() masks by this width and takes the logarithm of widthE / width, which must be
        // at least 1.
        f.check( image.width() == image.height() && isPowerOf2( image.width() ) && image.width() <= widthE,
                 "a response does not fit the picture" );
    }
    // A width of 0 is allowed for an image that was never created; cue() raises on it.
    f.check( widthE == heightE && ( widthE == 0 || isPowerOf2( widthE ) ) && widthE <= largestWidth,
             "the picture is not square with a power of two" );
}

void egc_APhPyrCueImg::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "width =  ", widthE );
    f( "height = ", heightE );
    f( "gabor param = ", gaborParamE );
    f.line( "k offset arr:" );
    f.value( kOffsetArrE );
    f.line( "" );
    // cue() looks up the offset by the index of the wavelet, without a check of its own.
    f.check( kOffsetArrE.size() == gaborParamE.size(), "there must be a k offset for each wavelet" );
    imageFields( f );
}
void egc_AbsPyrCueImg::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "width =  ", widthE );
    f( "height = ", heightE );
    f( "gabor param = ", gaborParamE );
    f( "sub pixel precision = ", subPixelPrecisionE );
    imageFields( f );
}

const ebs_ClassId& egc_APhPyrCueImg::collectionClassId() const
{
    return egc_APhHomCueArr::record();
}
const ebs_ClassId& egc_AbsPyrCueImg::collectionClassId() const
{
    return egc_AbsHomCueArr::record();
}

evc_CueCollection& egc_APhPyrCueImg::extractCues( const ege_Cluster2D&, evc_CueCollection& ) const
{
    ert_raiseNotImplementedError( "evc_CueCollection& egc_APhPyrCueImg::extractCues( const ege_Cluster2D& clusterA, "
                                  "evc_CueCollection& outCueCollectionA ) const: function is not implemented" );
}
evc_CueCollection& egc_AbsPyrCueImg::extractCues( const ege_Cluster2D& clusterA,
                                                  evc_CueCollection& outCueCollectionA ) const
{
    return egc_extractCues<egc_AbsHomCueArr>( *this, gaborParamE, clusterA, outCueCollectionA );
}

void egc_APhPyrTrf::fields( ebs_Fields& f )
{
    trfFields( f );
}
void egc_AbsPyrTrf::fields( ebs_Fields& f )
{
    trfFields( f );
    f( "sub pixel precision = ", subPixelPrecisionE );
}

bool egc_AbsPyrTrf::operator==( const ebs_Object& objectA ) const
{
    // The base has to compare first, since the cast counts on it to turn away objects of other
    // classes.
    return egc_GaborTrf::operator==( objectA ) &&
           subPixelPrecisionE == static_cast<const egc_AbsPyrTrf&>( objectA ).subPixelPrecisionE;
}

evc_CueImage& egc_AbsPyrTrf::transform( const eim_Image& imageA, evc_CueImage& outCueImageA ) const
{
    egc_SpectralTrf::transform( imageA, outCueImageA );
    // The setting belongs to the transform but is used by cue() of the image, so it is handed on
    // with each result.
    static_cast<egc_AbsPyrCueImg&>( outCueImageA ).setSubPixelPrecision( subPixelPrecisionE );
    return outCueImageA;
}

// The template methods are defined in this file alone, so other files can link to them only if
// both kinds are instantiated here.
template class egc_PyrCueImg<eim_AbsPhaseImage, egc_APhCue>;
template class egc_PyrCueImg<eim_FloatImage, egc_AbsCue>;
