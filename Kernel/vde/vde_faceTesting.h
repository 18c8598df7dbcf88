#pragma once

#include "ebs_testing.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "vde_Detector.h"

#include <cmath>

// Drawn faces for tests of detectors, and what finds them.
namespace vde_testing
{

inline bool isInEllipse( float xA, float yA, float centerXA, float centerYA, float radiusXA, float radiusYA )
{
    const float x = ( xA - centerXA ) / radiusXA, y = ( yA - centerYA ) / radiusYA;
    return x * x + y * y < 1;
}

// A faint pattern with a pair of dark eyes and a mouth in a bright face, which is that wide and high, and turned about
// its middle by so many degrees.
inline eim_ByteImage facePicture( int32 widthA, int32 heightA, float xA, float yA, float sizeA, float rollA = 0 )
{
    const float cos = std::cos( rollA * float( M_PI / 180 ) ), sin = std::sin( rollA * float( M_PI / 180 ) );
    eim_ByteImage image( widthA, heightA );
    for( int32 row = 0; row < heightA; ++row )
        for( int32 column = 0; column < widthA; ++column )
        {
            const float fromX = ( float( column ) + 0.5f - xA ) / sizeA - 0.5f;
            const float fromY = ( float( row ) + 0.5f - yA ) / sizeA - 0.5f;
            const float x = cos * fromX + sin * fromY + 0.5f, y = cos * fromY - sin * fromX + 0.5f;
            const bool isDark = isInEllipse( x, y, 0.3f, 0.35f, 0.12f, 0.08f ) ||
                                isInEllipse( x, y, 0.7f, 0.35f, 0.12f, 0.08f ) ||
                                isInEllipse( x, y, 0.5f, 0.75f, 0.2f, 0.07f );
            image.row( row )[column] = isDark ? 40
                                       : isInEllipse( x, y, 0.5f, 0.5f, 0.45f, 0.5f )
                                           ? 200
                                           : 100 + ( 3 * column + 5 * row ) % 4;
        }
    return image;
}

// The text of a cascade that knows such a face in patches of 24 x 24. Its weak features compare cells of 4 x 4 and
// expect what they see in the drawing. A class of coloured features looks at the first channel.
inline std::string faceCascade( const std::string& classA, const std::string& transDevA = "0.5" )
{
    const bool isColored = classA.substr( 0, 3 ) == "vcf";
    constexpr int32 side = 24, cell = 4;
    const eim_ByteImage drawing = facePicture( side, side, 0, 0, side );
    const auto cellSum = [&]( int32 xA, int32 yA )
    {
        int32 sum = 0;
        for( int32 i = 0; i < cell * cell; ++i )
            sum += drawing.row( yA + i / cell )[xA + i % cell];
        return sum;
    };
    double sum = 0, squares = 0;
    for( const uint8 pixel : drawing )
    {
        sum += pixel;
        squares += pixel * pixel;
    }
    const double area = side * side, deviation = std::sqrt( squares / area - sum * sum / area / area );

    std::string records;
    int32 count = 0;
    for( const int32 shape : { 0, 3 } ) // two cells side by side, and one above the other
        for( int32 y = 0; y + ( shape ? 2 : 1 ) * cell <= side; y += cell )
            for( int32 x = 0; x + ( shape ? 1 : 2 ) * cell <= side; x += cell )
            {
                const int32 difference =
                    cellSum( x, y ) - cellSum( x + ( shape ? 0 : cell ), y + ( shape ? cell : 0 ) );
                // Two deviations between the cells are 7 of the 16 steps.
                const int32 expected = int32( 8 + 3.5 * difference / ( cell * cell * deviation ) );
                records += " x = " + std::to_string( x ) + " y = " + std::to_string( y ) + " w = 4 h = 4 " +
                           ( isColored ? "shape = " + std::to_string( shape ) + " color = 0"
                                       : "type = " + std::to_string( shape ) ) +
                           " arg offset = 134217728 arg weight = 224 act arr = (";
                for( int32 step = 0; step < 16; ++step )
                    records += ( step ? "," : "" ) + std::to_string( 2 - std::abs( step - expected ) );
                records += ") act shift = 22";
                ++count;
            }
    return classA +
           " 1.00 patch width = 24 patch height = 24 inv area = 0.001736111 min variance = 100 stage size arr = "
           "ebs_ShortArr size = 1 ( " +
           std::to_string( count ) + " ) rej thr arr = ebs_FloatArr size = 1 ( " + std::to_string( 40 * count ) +
           " ) fpr arr = ebs_FloatArr size = 0 ( ) specs = " + ( isColored ? "vcf" : "vlf" ) +
           "_Specs 1.00 tilt = 0 pan = 0 roll = 0 tilt dev = 0 pan dev = 0 roll dev = 20 trans dev = " + transDevA +
           " scale dev = 0" + ( isColored ? " color format = vcf_YUV0" : "" ) + " active stages = 1" + records;
}

// Its eyes, as far apart as 10 of the patch's pixels.
inline egp_SpatialGraph eyes()
{
    egp_SpatialGraph graph;
    graph.addNode().position = { 7, 8, 0 };
    graph.addNode().position = { 17, 8, 0 };
    graph.node( 1 ).id = 1;
    return graph;
}

// The text of an array of channels with one feature or none.
inline std::string channelArr( const std::string& classA, const std::string& featureA )
{
    return classA + " 1.00 feature list = ebs_ObjectList " +
           ( featureA.empty() ? "" : "ebs_ObjectRef to " + featureA ) + " end_of_list ";
}

// What a detector says first.
inline vde_DetInfo best( const vde_Detector& detectorA, const eim_Image& imageA, const ets_IntRect& regionA = {} )
{
    vde_DetInfoArr infos;
    detectorA.process( imageA, regionA, infos );
    return infos[0];
}

inline void expectFace( const vde_DetInfo& infoA, float xA, float yA, float sizeA, float rollA )
{
    EXPECT_GT( infoA.act, 0 );
    EXPECT_NEAR( infoA.uls.x, xA, 0.08f * sizeA );
    EXPECT_NEAR( infoA.uls.y, yA, 0.08f * sizeA );
    EXPECT_NEAR( infoA.uls.z, sizeA / 24, 0.1f * sizeA / 24 );
    EXPECT_EQ( infoA.roll, rollA );
}

// A text with another part in place of the old one.
inline std::string with( std::string textA, const std::string& oldA, const std::string& newA )
{
    const size_t place = textA.find( oldA );
    EXPECT_NE( place, std::string::npos ) << oldA;
    return textA.replace( place, oldA.size(), newA );
}

} // namespace vde_testing
