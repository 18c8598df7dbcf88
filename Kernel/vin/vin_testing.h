#pragma once

#include "ebs_testing.h"
#include "vin_Int8Net.h"
#include "vin_lib.h"
#include "vin_Net.h"

// Networks for tests, built from their texts.
namespace vin_testing
{

inline std::string text( const char* textA )
{
    return textA;
}
inline std::string text( int32 numberA )
{
    return std::to_string( numberA );
}
inline std::string text( double numberA )
{
    return ebs_general( numberA ).text();
}
inline std::string text( const ets_Int2DVec& vecA )
{
    return ebs_String( "( %i, %i )", vecA.x, vecA.y ).text();
}
inline std::string text( const ebs_Object& objectA )
{
    return ebs_testing::written( objectA );
}

// A layer with such fields: layerOf<vin_TanhLayer>( "r area =", vin_ImageSize( 4, 1 ) ).
template<class Layer, class... Parts>
Layer layerOf( const Parts&... partsA )
{
    Layer layer;
    const std::string fields = ( ( text( partsA ) + ' ' ) + ... );
    layer.fromString( ( std::string( Layer::record().name() ) + " 1.00 { " + fields + "}" ).c_str() );
    return layer;
}

template<class Net, class... Layers>
Net stackOf( const Layers&... layersA )
{
    ebs_ObjectArr layers;
    ( ( layers.append() = layersA ), ... );
    return layerOf<Net>( "layer arr =", layers );
}

inline vin_Image imageOf( int32 widthA, const std::vector<float>& valuesA )
{
    vin_Image image( { widthA, int32( valuesA.size() ) / widthA } );
    std::copy( valuesA.begin(), valuesA.end(), image.begin() );
    return image;
}
inline vin_Int8Image imageOf( int32 widthA, const std::vector<int32>& valuesA, int32 expA )
{
    vin_Int8Image image;
    image.init( widthA, int32( valuesA.size() ) / widthA, 0, expA );
    std::copy( valuesA.begin(), valuesA.end(), image.begin() );
    return image;
}

// What a network makes of an image.
inline vin_Image resultOf( const vin_Net& netA, const vin_Image& imageA )
{
    vin_Image result( netA.rArea(), 0 );
    netA.fwdMap( imageA, result );
    return result;
}
inline vin_Int8Image resultOf( const vin_Int8Net& netA, const vin_Int8Image& imageA )
{
    vin_Int8Image result;
    result.init( netA.rArea().w, netA.rArea().h, 0, 0 );
    ebs_ObjectStack stack;
    netA.fwdMap( imageA, result, stack );
    return result;
}

} // namespace vin_testing
