#pragma once

#include "eim_ByteImage.h"
#include "vin_FullLayer.h"
#include "vin_testing.h"
#include "vlf_WayPoint.h"

// What tests of tracers share.
namespace vin_testing
{

// Results that are weighted sums of the pixels.
inline vin_FullLayer fullLayer( const vin_ImageSize& frontA, const vin_ImageSize& resultA,
                                const std::vector<vin_Image>& weightsA, int32 rExpA = -6 )
{
    vin_ImageArr weights;
    for( const vin_Image& image : weightsA )
        weights.append( image );
    return layerOf<vin_FullLayer>( "f area =", frontA, "r area =", resultA, "weight image arr =", weights,
                                   "r exp =", rExpA );
}

// A picture of one grey, and a network that gives these results for it.
inline eim_ByteImage greyPicture()
{
    eim_ByteImage image( 20, 10 );
    std::fill( image.begin(), image.end(), uint8( 228 ) );
    return image;
}
inline vin_FullLayer netOf( const std::vector<float>& resultsA, int32 widthA = 0 )
{
    std::vector<vin_Image> weights;
    for( const float result : resultsA )
        weights.push_back( vin_Image( { 1, 1 }, result / 0.78f ) );
    const auto count = int32( resultsA.size() );
    return fullLayer( { 1, 1 }, widthA ? vin_ImageSize( widthA, count / widthA ) : vin_ImageSize( count, 1 ), weights );
}

template<class Tracer>
vlf_WayPoint evaluated( const Tracer& tracerA, const eim_ByteImage& imageA, vlf_WayPoint wayPointA = {} )
{
    EXPECT_EQ( tracerA.evaluate( imageA, wayPointA ), wayPointA.status );
    EXPECT_EQ( wayPointA.objectStack->size(), 0 );
    return wayPointA;
}

} // namespace vin_testing
