/*
 * Gives 16-bit images their conversions, stream format and painting, while the pixel work comes
 * from the templates instantiated here. import() maps complex values linearly to the range of
 * int16. Painting goes through a temporary byte image, after rescaling into another temporary if a
 * size is given.
 */
#include "eim_ShortImage.h"

#include "eim_NumberImage.hpp"
#include "eim_SegmLCByteImage.h"

template class eim_TypedImage<int16>;
template class eim_NumberImage<int16>;

void eim_ShortImage::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE, ebs_VALUE );
    pixels( f, false );
}

bool eim_ShortImage::convert( const ebs_Object& objectA )
{
    // A picture of two planes is represented by its luminance; the chrominance is dropped.
    const auto* const image = ebs_as<eim_SegmLCByteImage>( &objectA );
    return convertImage( image ? *image->yPlane() : objectA );
}

eim_ShortImage& eim_ShortImage::import( const eim_Image& imageA, ebs_CmplConvType typeA, float minA, float maxA )
{
    const char* const signature = "eim_ShortImage& eim_ShortImage::import( const eim_Image& imageA, ebs_CmplConvType "
                                  "typeA, float minA, float maxA )";
    // For limits of 0 and 100 the center is 50 and the scale 655.34, so 100 becomes 32767 and 0
    // becomes -32767.
    const float center = ( minA + maxA ) * 0.5f, scale = 65534 / ( maxA - minA );
    const auto import = [&]( const auto& sourceA )
    {
        using Source = typename std::decay_t<decltype( sourceA )>::value_type;
        size( sourceA.width(), sourceA.height() );
        if( typeA < ebs_REAL || typeA > ebs_MAGNITUDE )
            ert_raiseError( "%s: wrong conversion type", signature );
        const auto mapped = [=]( const Source& pixel )
        {
            const float value = ( eim_part( pixel, typeA ) - center ) * scale;
            // Values from absolute and phase pixels are rounded to the nearest integer first; the
            // others go to eim_pixel() as they are.
            return eim_pixel<int16>( std::is_same_v<Source, ebs_AbsPhase> ? std::floor( value + 0.5 ) : value );
        };
        std::transform( sourceA.begin(), sourceA.end(), begin(), mapped );
    };
    // The visit fails for any pixel type but the two listed.
    if( !eim_visit( eim_PixelTypes<ebs_Complex, ebs_AbsPhase>(), imageA, import ) )
        ert_raiseError( "%s: only complex valued images allowed", signature );
    return *this;
}

void eim_ShortImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    if( size() )
        eim_ByteImage().import( *this, 0, 255 ).paint( graphicsA, xA, yA );
}

void eim_ShortImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const
{
    eim_ShortImage scaled;
    scaled.rescale( *this, widthA, heightA );
    scaled.paint( graphicsA, xA, yA );
}
