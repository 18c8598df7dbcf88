#pragma once

#include "ebs_testing.h"
#include "eim_ByteImage.h"
#include "ets_Float2DAlt.h"

#include <gmock/gmock.h>

// What tests of images share.
namespace eim_testing
{

template<class Image>
Image imageOf( int32 widthA, std::initializer_list<typename Image::value_type> pixelsA )
{
    Image image;
    image.size( widthA, int32( pixelsA.size() ) / widthA );
    std::copy( pixelsA.begin(), pixelsA.end(), image.begin() );
    return image;
}

// greyA( x, y ) tells its pixels.
template<class Grey>
eim_ByteImage picture( int32 widthA, int32 heightA, const Grey& greyA )
{
    eim_ByteImage image( widthA, heightA );
    for( int32 y = 0; y < heightA; ++y )
        for( int32 x = 0; x < widthA; ++x )
            image.row( y )[x] = uint8( greyA( x, y ) );
    return image;
}
// One without a pattern.
inline eim_ByteImage picture( int32 widthA, int32 heightA )
{
    return picture( widthA, heightA, []( int32 xA, int32 yA ) { return 37 * xA + 59 * yA + 3 * xA * yA; } );
}

} // namespace eim_testing
