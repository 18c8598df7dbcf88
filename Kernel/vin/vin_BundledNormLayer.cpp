/*
 * Scales each bundle of an image to about the length 1, in floats or in bytes. Both layers check
 * the areas and let forEachBundle walk over rows and bundles, with a lambda that sums the squares
 * of a bundle and then multiplies its numbers by one factor. The byte layer does this last step in
 * integers.
 */
#include "vin_BundledNormLayer.h"

#include "ebs_DotProduct.h"

void vin_NormSettings::fields( ebs_Fields& f )
{
    f( "r area =    ", area );
    f( "f bundle =  ", bundle );
    f( "ground =    ", ground );
    f( "x bundles = ", xBundles );
    f.check( bundle >= 0 && xBundles >= 0, "there cannot be fewer than no bundles" );
}

// Hands workA each bundle and the place of its result.
template<class Image, class Work>
static void forEachBundle( const vin_NormSettings& settingsA, const vin_Offset& fOffA, const vin_Offset& rOffA,
                           const Image& fImgA, Image& rImgA, const Work& workA )
{
    for( int32 y = 0; y < settingsA.area.h; ++y )
    {
        const auto* const in = fImgA.row( fOffA.y + y ) + fOffA.x;
        auto* const out = rImgA.row( rOffA.y + y ) + rOffA.x;
        for( int32 x = 0; x < settingsA.xBundles; ++x )
            workA( in + x * settingsA.bundle, out + x * settingsA.bundle );
    }
}

void vin_BundledNormLayer::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                                   vin_Image& rImgA ) const
{
    checkAreas( fOffA, rOffA, fImgA, rImgA );
    forEachBundle( settingsE, fOffA, rOffA, fImgA, rImgA,
                   [&]( const float* inA, float* outA )
                   {
                       float squares = 0;
                       for( int32 i = 0; i < settingsE.bundle; ++i )
                           squares += inA[i] * inA[i];
                       const float squaredLength = squares + settingsE.ground;
                       // Without a ground, a bundle of zeros has the squared length 0; the factor
                       // 0 keeps its results at 0, where 0 times infinity would be NaN.
                       const float factor = squaredLength > 0 ? float( 1 / std::sqrt( double( squaredLength ) ) ) : 0;
                       for( int32 i = 0; i < settingsE.bundle; ++i )
                           outA[i] = inA[i] * factor;
                   } );
}

ebs_ObjectRef vin_BundledNormLayer::convertToInt8() const
{
    return ebs_ObjectRef( vin_BundledNormInt8Layer( settingsE ) );
}

void vin_BundledNormInt8Layer::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA,
                                       vin_Int8Image& rImgA, ebs_ObjectStack& ) const
{
    checkAreas( fOffA, rOffA, fImgA, rImgA );
    // What 1 in a sum of squares is worth, as both factors carry the image's exponent.
    const float squareUnit = float( std::ldexp( 1.0, 2 * fImgA.exp() ) );
    const double unit = float( std::ldexp( 1.0, 23 + fImgA.exp() ) ); // 16 bits more than the result's
    rImgA.exp( -7 );
    forEachBundle( settingsE, fOffA, rOffA, fImgA, rImgA,
                   [&]( const int8* inA, int8* outA )
                   {
                       const int32 squares = ebs_dotProduct( inA, inA, settingsE.bundle );
                       const float squaredLength = settingsE.ground + squares * squareUnit;
                       // For 64 and zeros at exponent -7 with ground 0, squaredLength is 4096 /
                       // 16384 = 0.25 and unit 65536, so the factor is 65536 / 0.5 = 131072.
                       const int32 factor = ebs_round( unit / std::sqrt( double( squaredLength ) ) );
                       // Adding 32768 rounds before the shift. 64 * 131072 shifted by 16 is 128,
                       // one more than a byte holds, hence the clamp. With a ground of at least 0
                       // no number is longer than its bundle, so the product stays near 2^23 at
                       // most and fits int32.
                       for( int32 i = 0; i < settingsE.bundle; ++i )
                           outA[i] = int8( std::clamp( ( inA[i] * factor + 32768 ) >> 16, -128, 127 ) );
                   } );
}
