#pragma once

#include "vin_Int8Net.h"
#include "vin_Net.h"
#include "vin_NetRef.h"
#include "vin_Stage.h"

class eim_ByteImage;

// What networks see of grey pixels: their differences from 128, as they are or scaled to -1 to 1. The size of the image
// is that of the window. Rows of pixels are strideA apart.
void vin_fromGrey( const uint8* pixelsA, int32 strideA, vin_Image& windowA );
void vin_fromGrey( const uint8* pixelsA, int32 strideA, vin_Int8Image& windowA );

// The window that begins at a place in an image, which goes on beyond its border as its border pixels. The second form
// has the way point in its middle and, if isWarpedA, is turned and scaled as that tells. Otherwise it may consist of
// whole pixels, up to half a pixel aside: it returns the place that is in the middle.
template<class Image>
void vin_cut( const eim_ByteImage& imageA, int32 xA, int32 yA, Image& windowA );
template<class Image>
ets_Float2DVec vin_cut( const eim_ByteImage& imageA, const vlf_WayPoint& wayPointA, bool isWarpedA, Image& windowA );

// Both kinds of network in one form.
inline void vin_run( const vin_Net& netA, const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                     vin_Image& rImgA, ebs_ObjectStack& )
{
    netA.fwdMap( fOffA, rOffA, fImgA, rImgA );
}
inline void vin_run( const vin_Int8Net& netA, const vin_Offset& fOffA, const vin_Offset& rOffA,
                     const vin_Int8Image& fImgA, vin_Int8Image& rImgA, ebs_ObjectStack& stackA )
{
    netA.fwdMap( fOffA, rOffA, fImgA, rImgA, stackA );
}

// Whether a network takes in or gives out more than a million numbers. Only damaged models do, and as tracers look at
// thousands of places, such a search would take hours.
template<class Net>
bool vin_isTooLarge( const Net& netA )
{
    return std::max( netA.fArea().cost(), netA.rArea().cost() ) > 1 << 20;
}

// Makes room for a result. Networks may leave parts of it out.
template<class Image>
void vin_prepare( Image& imageA, const vin_ImageSize& sizeA )
{
    imageA.size( sizeA );
    std::fill( imageA.begin(), imageA.end(), 0 );
}

// Runs a network of either kind on what is around the way point. useA() gets its result. Returns the place that the
// network saw in the middle, from which it tells the way to the face.
template<class Use>
ets_Float2DVec vin_runAround( vlf_WayPoint& wayPointA, bool isWarpedA, const eim_ByteImage& imageA,
                              const vin_NetRef<ebs_Object>& netA, const ebs_ClassId& tracerA, const Use& useA )
{
    const auto run = [&]( const auto& net )
    {
        using Image = typename std::decay_t<decltype( net )>::Image;
        if( vin_isTooLarge( net ) )
            ert_raiseError( "%s:\nthe network is too large", vin_evaluateSignature( tracerA ).text() );
        ebs_ObjectStack& stack = *wayPointA.objectStack;
        const ebs_ScratchObject<Image> sample( stack ), result( stack );
        sample->size( net.fArea() );
        const ets_Float2DVec middle = vin_cut( imageA, wayPointA, isWarpedA, *sample );
        vin_prepare( *result, net.rArea() );
        vin_run( net, {}, {}, *sample, *result, stack );
        useA( *result );
        return middle;
    };
    const ebs_Object* const net = netA.get();
    if( const auto* const floatNet = ebs_as<vin_Net>( net ) )
        return run( *floatNet );
    if( const auto* const int8Net = ebs_as<vin_Int8Net>( net ) )
        return run( *int8Net );
    ert_raiseError( "%s:\n%s network", vin_evaluateSignature( tracerA ).text(), net ? "invalid" : "missing" );
}
