/*
 * Takes the greatest value of each channel in windows that step over an image of floats or bytes.
 * Both layers check the areas and then share the template pool, which leaves the work on a window
 * to the image's bundleMax methods. pool makes no check of its own, so checkAreas has to come
 * first.
 */
#include "vin_BundledMaxPoolLayer.h"

void vin_MaxPoolSettings::fields( ebs_Fields& f )
{
    f( "f bundle =  ", bundle );
    f( "f area =    ", front );
    f( "pool area = ", window );
    f( "step =      ", step );
    f( "r area =    ", result );
    f( "steps =     ", steps );
    f.check( bundle >= 0 && step.x >= 0 && step.y >= 0, "the bundle and the steps cannot be negative" );
}

// Computed in double, as the products could exceed int32. A bundle of 0 counts as 1, so the image
// still bounds the windows. 2 windows of 2 positions at step 2 with bundle 3 take ( 1 * 2 + 2 ) *
// 3 = 12 columns.
vin_ImageSize vin_MaxPoolSettings::reads() const
{
    return vin_area( ( ( steps.w - 1.0 ) * step.x + window.w ) * std::max( bundle, 1 ),
                     ( steps.h - 1.0 ) * step.y + window.h );
}

vin_ImageSize vin_MaxPoolSettings::writes() const
{
    return vin_area( double( steps.w ) * std::max( bundle, 1 ), steps.h );
}

template<class Image>
void vin_MaxPoolSettings::pool( const vin_Offset& fOffA, const vin_Offset& rOffA, const Image& fImgA,
                                Image& rImgA ) const
{
    const bool isSquare = window.w == window.h;
    for( int32 y = 0; y < steps.h; ++y )
    {
        auto* out = rImgA.row( rOffA.y + y ) + rOffA.x;
        // Steps across count positions and need the factor bundle; steps down are rows already.
        vin_Offset corner( fOffA.x, fOffA.y + y * step.y );
        for( int32 x = 0; x < steps.w; ++x, out += bundle, corner.x += step.x * bundle )
            if( isSquare && window.w == 2 )
                fImgA.bundleMax2x2( corner, bundle, out );
            else if( isSquare && window.w == 3 )
                fImgA.bundleMax3x3( corner, bundle, out );
            else
                fImgA.bundleMax( corner, bundle, window, out );
    }
}

void vin_BundledMaxPoolLayer::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                                      vin_Image& rImgA ) const
{
    checkAreas( fOffA, rOffA, fImgA, rImgA );
    settingsE.pool( fOffA, rOffA, fImgA, rImgA );
}

ebs_ObjectRef vin_BundledMaxPoolLayer::convertToInt8() const
{
    return ebs_ObjectRef( vin_BundledMaxPoolInt8Layer( settingsE ) );
}

void vin_BundledMaxPoolInt8Layer::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA,
                                          vin_Int8Image& rImgA, ebs_ObjectStack& ) const
{
    checkAreas( fOffA, rOffA, fImgA, rImgA );
    // The greatest of bytes with one exponent is one of these bytes, so the exponent passes on and
    // nothing is rounded.
    rImgA.exp( fImgA.exp() );
    settingsE.pool( fOffA, rOffA, fImgA, rImgA );
}
