/*
 * Judges the pixels of a face in an upright window, at the scale and place that its landmarks
 * tell. The reference graph is mapped into the image, the turn is taken out of the window's
 * corner, and a scanner brings the window to patch size for judge(). On demand the scanner sees
 * just the part around the face, with its histogram equalized. A face that is too small, or a
 * window that the scanner can't reach, gives 0.
 */
#include "vgc_RectGenderFeature.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "egp_GraphFit.h"
#include "eim_checkSide.h"
#include "eim_HistEqualization.h"

void vgc_RectGenderFeature::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    patchFields( f );
    f( "scale step = ", scaleStepE );
    f( "border width = ", borderWidthE );
    f( "border height = ", borderHeightE );
    f( "ref graph = ", refGraphE );
    // Models of version 100 don't have this field, so they keep the value that is already set.
    if( version > 100 )
        f( "use subimage = ", useSubimageE );
}

// The part of the image that a scaled patch covers with its borders.
static ets_IntRect coveredPart( const eim_ByteImage& imageA, const ets_Float2DVec& cornerA, float scaleA,
                                const ets_Int2DVec& patchA, const ets_Int2DVec& borderA )
{
    // Patch and border are scaled separately, and added in 64 bits so that the sums can't
    // overflow. At scale 2 a patch of 24 with borders of 2 takes 48 + 2 * 4 = 56 pixels.
    const auto scaled = [=]( int32 lengthA ) { return int64( ebs_toInt32( scaleA * float( lengthA ) ) ); };
    const int64 width = scaled( patchA.x ) + 2 * scaled( borderA.x );
    const int64 height = scaled( patchA.y ) + 2 * scaled( borderA.y );
    eim_checkSide( "vgc_RectGenderFeature::evaluate", "width", width );
    eim_checkSide( "vgc_RectGenderFeature::evaluate", "height", height );
    // Also a face that is cut off is not much larger than the image. Landmarks far outside of it ask for any size.
    if( std::max( width, height ) > 2 * int64( std::max( imageA.width(), imageA.height() ) ) )
        ert_raiseError( "%s:\n%lli x %lli pixels are too many", "vgc_RectGenderFeature::evaluate", width, height );
    const int64 x = ebs_toInt32( cornerA.x ) - scaled( borderA.x ), y = ebs_toInt32( cornerA.y ) - scaled( borderA.y );
    return { ebs_toInt32( double( x ) ), ebs_toInt32( double( y ) ), ebs_toInt32( double( x + width ) ),
             ebs_toInt32( double( y + height ) ) };
}

float vgc_RectGenderFeature::evaluate( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA ) const
{
    // It leads from the patch to the image, so its scale tells how many image pixels a patch pixel
    // covers.
    const ets_Float2DAlt toImage = egp_alt2D( refGraphE, graphA, ets_RIGID );
    const float scale = float( std::sqrt( std::abs( toImage.mat.det() ) ) );
    // Written this way round, the test also turns away a scale that is not a number.
    if( !( scale >= 1 ) )
        return 0;

    // The window is upright, so the corner of the patch is turned back about its centre.
    const ets_Float2DVec center = toImage.map( { float( patchWidthE ) * 0.5f, float( patchHeightE ) * 0.5f } );
    const double angle = std::atan2( toImage.mat.xy, toImage.mat.xx );
    ets_Float2DVec corner = ets_Float2DAlt().setRotation( angle, center ).map( toImage.vec );

    vpf_SatScanner& scanner = *scannerE;
    scanner.patchWidth = patchWidthE;
    scanner.patchHeight = patchHeightE;
    scanner.minScale = 1;
    scanner.maxScale = -1;
    scanner.scaleStep = scaleStepE;
    scanner.borderWidth = borderWidthE;
    scanner.borderHeight = borderHeightE;
    eim_ByteImage part;
    if( useSubimageE )
    {
        const ets_IntRect rect =
            coveredPart( imageA, corner, scale, { patchWidthE, patchHeightE }, { borderWidthE, borderHeightE } );
        part.copy( imageA, rect );
        // The cut comes first, so that just the face and its borders decide how the grey values
        // are spread.
        eim_HistEqualization().process( part, part );
        // The scanner will see the part, so the corner must count from its origin. With the corner
        // at (36,26), scale 2 and borders of 2, the part begins at (32,22) and the corner becomes
        // (4,4).
        corner -= ets_Float2DVec( rect.vecMin );
    }
    scanner.assign( useSubimageE ? part : imageA, {} );
    const float value =
        scanner.goToPos( { corner.x, corner.y, scale } ) ? judge( scanner.pixels(), scanner.workImage().width() ) : 0;
    // The pixels that judge() reads belong to the scanner, so it is reset only once the value is
    // known.
    scanner.reset();
    return value;
}
