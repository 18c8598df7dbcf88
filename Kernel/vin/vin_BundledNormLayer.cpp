#include "vin_BundledNormLayer.h"

void vin_NormSettings::fields( ebs_Fields& f )
{
    f( "r area =    ", area );
    f( "f bundle =  ", bundle );
    f( "ground =    ", ground );
    f( "x bundles = ", xBundles );
    f.check( bundle >= 0 && xBundles >= 0, "there cannot be fewer than no bundles" );
}

void vin_BundledNormLayer::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                                   vin_Image& rImgA ) const
{
    checkAreas( fOffA, rOffA, fImgA, rImgA );
    const int32 bundle = settingsE.bundle;
    for( int32 y = 0; y < settingsE.area.h; ++y )
    {
        const float* in = fImgA.row( fOffA.y + y ) + fOffA.x;
        float* out = rImgA.row( rOffA.y + y ) + rOffA.x;
        for( int32 x = 0; x < settingsE.xBundles; ++x, in += bundle, out += bundle )
        {
            float squares = 0;
            for( int32 c = 0; c < bundle; ++c )
                squares += in[c] * in[c];
            const float factor = float( 1 / std::sqrt( double( squares + settingsE.ground ) ) );
            std::transform( in, in + bundle, out, [=]( float value ) { return value * factor; } );
        }
    }
}

ebs_ObjectRef vin_BundledNormLayer::convertToInt8() const
{
    return ebs_ObjectRef( vin_BundledNormInt8Layer( settingsE ) );
}

void vin_BundledNormInt8Layer::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA,
                                       vin_Int8Image& rImgA, ebs_ObjectStack& ) const
{
    checkAreas( fOffA, rOffA, fImgA, rImgA );
    const int32 bundle = settingsE.bundle;
    const float squareUnit = float( std::ldexp( 1.0, 2 * fImgA.exp() ) );
    const double unit = float( std::ldexp( 1.0, 23 + fImgA.exp() ) ); // 16 bits more than the result's
    rImgA.exp( -7 );
    for( int32 y = 0; y < settingsE.area.h; ++y )
    {
        const int8* in = fImgA.row( fOffA.y + y ) + fOffA.x;
        int8* out = rImgA.row( rOffA.y + y ) + rOffA.x;
        for( int32 x = 0; x < settingsE.xBundles; ++x, in += bundle, out += bundle )
        {
            int32 squares = 0;
            for( int32 c = 0; c < bundle; ++c )
                squares += in[c] * in[c];
            const float squaredLength = settingsE.ground + squares * squareUnit;
            const int32 factor = ebs_round( unit / std::sqrt( double( squaredLength ) ) );
            for( int32 c = 0; c < bundle; ++c )
                out[c] = int8( std::clamp( ( in[c] * factor + 32768 ) >> 16, -128, 127 ) );
        }
    }
}
