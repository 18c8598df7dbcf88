#pragma once

#include "eim_SegmLCByteImage.h"
#include "vcf_Feature.h"
#include "vde_faceTesting.h"

#include <array>
#include <vector>

// What tests of coloured features share.
namespace vcf_testing
{

// A picture with its tables of sums. colorAtA( x, y ) gives the three channels of a pixel.
class Picture
{
public:
    template<class ColorAt>
    Picture( int32 widthA, int32 heightA, const ColorAt& colorAtA )
        : sumsE( size_t( 4 * ( widthA + 1 ) * ( heightA + 1 ) ) ), squaresE( sumsE.size() )
    {
        patch.width = patch.imgWidth = widthA;
        patch.height = patch.imgHeight = heightA;
        patch.intWidth = 4 * ( widthA + 1 );
        for( int32 y = 0; y < heightA; ++y )
            for( int32 x = 0; x < widthA; ++x )
            {
                const std::array<int32, 3> color = colorAtA( x, y );
                for( int32 channel = 0; channel < 3; ++channel )
                {
                    const int32 value = color[size_t( channel )];
                    add( sumsE, x, y, channel, uint32( value ) );
                    add( squaresE, x, y, channel, uint32( value * value ) );
                }
            }
        patch.sums = sumsE.data();
        patch.squares = squaresE.data();
    }
    Picture( const Picture& ) = delete;

    vcf_Patch patch; // all of it

private:
    void add( std::vector<uint32>& tableA, int32 xA, int32 yA, int32 channelA, uint32 valueA ) const
    {
        uint32* const corner = tableA.data() + yA * patch.intWidth + 4 * xA + channelA;
        corner[patch.intWidth + 4] = valueA + corner[4] + corner[patch.intWidth] - corner[0];
    }

    std::vector<uint32> sumsE;
    std::vector<uint32> squaresE;
};

inline std::string specs( const char* anglesA = "pan = 0 roll = 0", const char* rollDevA = "0" )
{
    return std::string( "specs = vcf_Specs 1.00 tilt = 0 " ) + anglesA +
           " tilt dev = 0 pan dev = 0 roll dev = " + rollDevA +
           " trans dev = 1.5 scale dev = 0 color format = vcf_YUV0 ";
}

// Weak features that compare the halves of a square patch, one a stage. Their 16 steps go from -8 to 7.
inline std::string halves( const char* colorA, const std::string& specsA = specs(), int32 stagesA = 1 )
{
    std::string sizes, thresholds, records;
    for( int32 i = 0; i < stagesA; ++i )
    {
        sizes += i ? ", 1" : "1";
        thresholds += i ? ", -100" : "-4";
        records += std::string( " x = 0 y = 0 w = 10 h = 20 shape = 0 color = " ) + colorA +
                   " arg offset = 134217728 arg weight = 18 act arr = ( -8, -7, -6, -5, -4, -3, -2, -1, 0, 1, 2, 3, 4, "
                   "5, 6, 7 ) act shift = 16";
    }
    const std::string count = std::to_string( stagesA );
    return "vcf_RectFeature 1.00 patch width = 20 patch height = 20 inv area = 0.0025 min variance = 4 stage size arr "
           "= ebs_ShortArr size = " +
           count + " ( " + sizes + " ) rej thr arr = ebs_FloatArr size = " + count + " ( " + thresholds +
           " ) fpr arr = ebs_FloatArr size = 0 ( ) " + specsA + "active stages = " + count + records;
}

// The text of a detector. Either feature may be left out.
inline std::string precisionDetector( const std::string& preA, const std::string& mainA )
{
    return "vcf_PrecisionDetector 1.01 patch size = (24,24) min distance = 10 max distance = 1e20 min roll = -45 max "
           "roll = 45 internal sensitivity = 0 external sensitivity = 0 min variance = 0 scale step = 1.1 border width "
           "= 4 border height = 4 split size = 65000 downscale exp = 0 border softening = 0.5 overlap thr = 0.25 "
           "outlier roll dev = 30 outlier log scale dev = 1 outlier center dev = 0.5 ref graph = ebs_ObjectRef to " +
           ebs_testing::written( vde_testing::eyes() ) +
           " ref distance = 10 pre channels = " + vde_testing::channelArr( "vcf_ChannelArr", preA ) +
           "main channels = " + vde_testing::channelArr( "vcf_ChannelArr", mainA ) +
           "pan map = ebs_ObjectRef to NULL tilt map = ebs_ObjectRef to NULL max objects = -1 detections per object = "
           "210";
}

// A picture in one tone.
inline eim_SegmLCByteImage tinted( const eim_ByteImage& greyA )
{
    eim_SegmLCByteImage image( greyA );
    image.uvPlane()->fill( { 110, 150 } );
    return image;
}

} // namespace vcf_testing
