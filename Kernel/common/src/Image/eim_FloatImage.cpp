/*
 * Keeps images of floats and shows them as grey levels: painting finds the least and the greatest
 * value, spreads that range over 0 to 255 in a temporary byte image and lets that one paint
 * itself.
 */
#include "eim_FloatImage.h"

#include "eim_ByteImage.h"
#include "eim_NumberImage.hpp"

template class eim_TypedImage<float>;
template class eim_NumberImage<float>;

void eim_FloatImage::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE, ebs_VALUE );
    pixels( f, true );
}

eim_Image& eim_FloatImage::operator*=( float factorA )
{
    for( float& pixel : *this )
        pixel *= factorA;
    return *this;
}

float eim_FloatImage::min() const
{
    // Without pixels min_element returns end(), which must not be dereferenced.
    return size() ? *std::min_element( begin(), end() ) : 0;
}

float eim_FloatImage::max() const
{
    return size() ? *std::max_element( begin(), end() ) : 0;
}

void eim_FloatImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    if( !size() )
        return;
    const float least = min(), range = max() - least;
    // Values from -1 to 3 get a scale of 255 / 4 = 63.75. If all pixels are the same the range is
    // 0; dividing by 1 instead turns them all into 0.
    const float scale = 255 / ( range != 0 ? range : 1 );
    eim_ByteImage bytes( width(), height() );
    std::transform( begin(), end(), bytes.begin(),
                    [=]( float value ) { return eim_pixel<uint8>( ( value - least ) * scale ); } );
    bytes.paint( graphicsA, xA, yA );
}

void eim_FloatImage::paint( const egr_Graphics&, int32, int32, int32, int32 ) const
{
    ert_raiseError( "eim_FloatImage::paint( egr_Graphics& graphicsA, int32, int32,int32, int32 ) not implemented" );
}

void eim_FloatImage::warp( const eim_Image& imageA, const ets_Float2DAlt& altA, int32 widthA, int32 heightA )
{
    eim_warp( *this, imageA, altA, widthA, heightA );
}
