/*
 * Computes the responses of a bank of wavelets at one point, without transforming the whole
 * picture. For each wavelet, compute() picks the halved copy that the kernel was made for, copies
 * the pixels around the point into a window, sums their products with the taps and moves the phase
 * to the exact place. init() must come first, as it builds the kernels. The window, the jet and
 * the slots are work data that const calls change, so a result has to be copied before the next
 * call if it is still needed.
 */
#include "egc_SpcTrafo.h"

#include "egc_Math.h"
#include "egc_notStored.h"
#include "eim_ByteImage.h"
#include "eim_PyramidalImage.h"

static bool operator==( const ets_Int2DVec& vec1A, const ets_Int2DVec& vec2A )
{
    return vec1A.x == vec2A.x && vec1A.y == vec2A.y;
}

void egc_SpcTrafo::init( const egc_GaborParam& gaborParamA, int32 widthA, int32 maxShrinkA )
{
    widthE = widthA;
    gaborParamE = gaborParamA;
    kernelsE.resize( gaborParamA.size() );
    int64 bytes = 0;
    for( int32 i = 0; i < gaborParamA.size(); ++i )
    {
        kernelsE[i].init( gaborParamA.kArr()[i], gaborParamA.sigmaArr()[i], gaborParamA.precisionArr()[i], widthA,
                          maxShrinkA );
        // The total is checked after each kernel, so a bank that is too large stops here before
        // the remaining kernels are built.
        egc_checkTrafo( bytes += int64( sizeof( ebs_Complex ) ) * kernelsE[i].computedTaps() );
    }
    workE.clear();
}

static const eim_ByteImage& greyLevel( const eim_PyramidalImage& imageA, int32 levelA )
{
    // The number of levels is compared first, so that level() is not asked for one that does not
    // exist.
    const auto* const image = levelA < imageA.levels() ? ebs_as<eim_ByteImage>( &imageA.level( levelA ) ) : nullptr;
    if( !image )
        ert_raiseError( "egc_SpcTrafo: the picture has no grey copy that is halved %i times", levelA );
    return *image;
}

// Copies the pixels for a kernel's taps, around the edges.
static void copyWindow( const eim_ByteImage& imageA, const ets_Int2DVec& cornerA, const egc_SpcKernel& kernelA,
                        eim_ShortImage& windowA )
{
    const int32 side = kernelA.side();
    windowA.size( kernelA.real().width(), side );
    for( int32 y = 0; y < side; ++y )
    {
        const uint8* const row = imageA.row( ( cornerA.y + y ) % imageA.height() );
        int16* const pixels = windowA.row( y );
        int32 column = cornerA.x;
        // Each turn copies up to the right edge and goes on at column 0. In a row of 64 pixels, a
        // corner at 60 and a side of 9 give 4 pixels, then 5. The corner must lie inside the
        // picture, and the picture must not be empty, or the loop would not end.
        for( int32 x = 0; x < side; column = 0 )
        {
            const int32 count = std::min( imageA.width() - column, side - x );
            std::copy_n( row + column, count, pixels + x );
            x += count;
        }
        std::fill( pixels + side, pixels + windowA.width(), int16( 0 ) );
    }
}

static ebs_Complex responseOf( const egc_SpcKernel& kernelA, const eim_ShortImage& windowA )
{
    const int16* const pixels = windowA.data();
    const int16* const real = kernelA.real().data();
    const int16* const imaginary = kernelA.imaginary().data();
    int32 realSum = 0, imaginarySum = 0;
    // Window and kernel have the same padded width and height, so both can be run through as one
    // array. The 32-bit sums rely on the pixels being bytes and on the limit that the kernel sets
    // for its taps.
    for( int32 i = 0; i < windowA.size(); ++i )
    {
        realSum += pixels[i] * real[i];
        imaginarySum += pixels[i] * imaginary[i];
    }
    return ebs_Complex( float( realSum ) * kernelA.scale(), float( imaginarySum ) * kernelA.scale() );
}

egc_APhCue& egc_SpcTrafo::emptyJet() const
{
    egc_APhCue& cue = workE->jet;
    // init() clears the work data, so a jet that already has the right size also has the current
    // parameters.
    if( cue.jet.size() != gaborParamE.size() )
    {
        cue.gaborParam = gaborParamE;
        cue.jet.size( gaborParamE.size() );
    }
    std::fill( cue.jet.begin(), cue.jet.end(), ebs_AbsPhase( 0, ebs_Phase( 0 ) ) );
    return cue;
}

egc_SpcTrafo::Response* egc_SpcTrafo::responses( int32 slotA ) const
{
    if( slotA < 0 )
        return nullptr;
    auto& slots = workE->slots;
    if( slotA >= int32( slots.size() ) )
        slots.resize( slotA + 1 );
    // New entries start with the corner -1, -1, which no wrapped corner equals, so they are
    // computed at first use. Entries that exist keep their responses.
    slots[slotA].resize( gaborParamE.size() );
    return slots[slotA].data();
}

egc_APhCue& egc_SpcTrafo::compute( int32 xA, int32 yA, const ets_Float2DVec& restA, const eim_PyramidalImage& imageA,
                                   int32 firstA, int32 countA, int32 slotA ) const
{
    if( imageA.width() == 0 || imageA.height() == 0 )
        ert_raiseError( "egc_SpcTrafo: there are no jets in an empty picture" );
    const int32 x = egc_wrap( xA, imageA.width() ), y = egc_wrap( yA, imageA.height() );
    // The count is cut before it is added, so a very large one does not overflow. With 40
    // wavelets, first 30 and count 20 give the elements 30 to 39.
    const int32 begin = std::max( firstA, 0 ), end = firstA + std::min( countA, gaborParamE.size() - firstA );
    egc_APhCue& cue = emptyJet();
    Response* const kept = responses( slotA );

    const eim_ByteImage* image = nullptr;
    const egc_SpcKernel* last = nullptr; // that the window was copied for
    ets_Int2DVec lastCorner;
    int32 level = -1;
    for( int32 i = begin; i < end; ++i )
    {
        const egc_SpcKernel& kernel = kernelsE[i];
        if( kernel.shrinkCount() != level )
        {
            level = kernel.shrinkCount();
            image = &greyLevel( imageA, level );
            // The same corner means other pixels in another copy, so the window must not be used
            // again.
            last = nullptr;
        }
        // A small picture may have nothing left after some halvings; the element then stays 0.
        if( image->size() == 0 )
            continue;
        const ets_Int2DVec corner( egc_wrap( ( x >> level ) - kernel.side() / 2, image->width() ),
                                   egc_wrap( ( y >> level ) - kernel.side() / 2, image->height() ) );
        Response unkept;
        Response& response = kept ? kept[i] : unkept;
        // Responses are kept without the correction, so they hold for all pixels that share one in
        // the copy: halved twice, 28 to 31 all become 7. The picture is not compared.
        if( !( response.corner == corner ) )
        {
            // Neighbouring wavelets of one size look at the same pixels, so the window is copied
            // once for them.
            if( !last || last->side() != kernel.side() || !( lastCorner == corner ) )
                copyWindow( *image, corner, kernel, workE->window );
            last = &kernel;
            lastCorner = corner;
            response = { corner, responseOf( kernel, workE->window ) };
        }
        cue.jet[i] =
            ebs_AbsPhase( response.value.abs(), ebs_Phase( response.value ) + kernel.correction( x, y, restA ) );
    }
    return cue;
}

const egc_APhCue& egc_SpcTrafo::jet( int32 xA, int32 yA, const eim_PyramidalImage& imageA, int32 firstA, int32 countA,
                                     int32 slotA ) const
{
    return compute( xA, yA, ets_Float2DVec( 0, 0 ), imageA, firstA, countA, slotA );
}

const egc_APhCue& egc_SpcTrafo::jetAt( float xA, float yA, const eim_PyramidalImage& imageA, int32 firstA, int32 countA,
                                       int32 slotA ) const
{
    // 30.7 becomes pixel 31 and a rest of -0.3. Only the pixel is wrapped later, so the rest stays
    // valid across the edges.
    const int32 x = ebs_round( xA ), y = ebs_round( yA );
    return compute( x, y, { xA - float( x ), yA - float( y ) }, imageA, firstA, countA, slotA );
}

const egc_APhCue& egc_SpcTrafo::jetAt( float xA, float yA, const eim_PyramidalImage& imageA, int32 slotA ) const
{
    // The call leaves its result in the shared jet, which is then normalised in place.
    jetAt( xA, yA, imageA, 0, gaborParamE.size(), slotA );
    workE->jet.normalize();
    return workE->jet;
}

void egc_SpcTrafo::free()
{
    kernelsE.clear();
    workE.clear();
}

bool egc_SpcTrafo::operator==( const ebs_Object& objectA ) const
{
    const auto* const trafo = ebs_as<egc_SpcTrafo>( &objectA );
    return trafo && widthE == trafo->widthE;
}

void egc_SpcTrafo::fields( ebs_Fields& f )
{
    egc_notStored( f, record() );
}
