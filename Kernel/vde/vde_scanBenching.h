#pragma once

#include <benchmark/benchmark.h>

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/objdetect.hpp>
#undef int64
#undef uint64

#include "eim_testing.h"

#include <ctime>
#include <sstream>

// Time for a million windows of a scan for faces over a whole picture: from 24 pixels on, each scale 1.1 times the one
// before. All judge windows by the same pairs of rectangles, as many as the argument says, and reject all of them
// thereafter.
namespace vde_benching
{

constexpr float scaleStep = 1.1f;

// The left half of a rectangle against the right one.
struct Halves
{
    int32 x, y, width, height;
};

inline std::vector<Halves> halves( int64 countA )
{
    uint32 state = 1;
    const auto random = [&state]( int32 countA )
    { return int32( ( ( state = state * 1664525 + 1013904223 ) >> 8 ) % uint32( countA ) ); };
    std::vector<Halves> features;
    for( int64 i = 0; i < countA; ++i )
    {
        const int32 width = 2 * ( 1 + random( 8 ) ), height = 2 + random( 12 );
        const int32 x = random( 24 - width ), y = random( 24 - height );
        features.push_back( { x, y, width, height } );
    }
    return features;
}

template<class Scan>
void timeWindows( benchmark::State& state, double windowsA, const Scan& scanA )
{
    for( auto _ : state )
    {
        const std::clock_t start = std::clock(); // of the processor: others may be using it too
        scanA();
        state.SetIterationTime( double( std::clock() - start ) / CLOCKS_PER_SEC / windowsA * 1e6 );
    }
}

inline std::string cascadeXml( int64 countA )
{
    std::ostringstream weaks, features;
    int32 index = 0;
    for( const Halves& half : halves( countA ) )
    {
        weaks << "<_><internalNodes>0 -1 " << index++ << " 0.</internalNodes><leafValues>0. 0.</leafValues></_>";
        features << "<_><rects>";
        for( const int32 part : { 1, 2 } )
            features << "<_>" << half.x << " " << half.y << " " << half.width / part << " " << half.height << " "
                     << ( part == 1 ? -1 : 2 ) << ".</_>";
        features << "</rects><tilted>0</tilted></_>";
    }
    std::ostringstream xml;
    xml << "<?xml version=\"1.0\"?><opencv_storage><cascade type_id=\"opencv-cascade-classifier\"><stageType>BOOST"
           "</stageType><featureType>HAAR</featureType><height>24</height><width>24</width><stageParams><maxWeakCount>"
        << countA
        << "</maxWeakCount></stageParams><featureParams><maxCatCount>0</maxCatCount></featureParams><stageNum>1"
           "</stageNum><stages><_><maxWeakCount>"
        << countA << "</maxWeakCount><stageThreshold>1.</stageThreshold><weakClassifiers>" << weaks.str()
        << "</weakClassifiers></_></stages><features>" << features.str() << "</features></cascade></opencv_storage>";
    return xml.str();
}

inline void scanByOpenCV( benchmark::State& state )
{
    cv::setNumThreads( 1 );
    eim_ByteImage image = eim_testing::picture( 640, 480 );
    const cv::Mat mat( 480, 640, CV_8UC1, image.data() );
    const cv::FileStorage file( cascadeXml( state.range( 0 ) ), cv::FileStorage::READ | cv::FileStorage::MEMORY );
    cv::CascadeClassifier cascade;
    if( !cascade.read( file.getFirstTopLevelNode() ) )
        return state.SkipWithError( "the cascade was not read" );

    // Below scale 2 it takes every other row and column, and it skips the next place after each window that it rejects.
    double windows = 0;
    for( double scale = 1; 24 * scale <= 480; scale *= scaleStep )
    {
        const int32 step = scale >= 2 ? 1 : 2;
        windows += std::ceil( ( 640 / scale - 24 ) / ( 2 * step ) ) * std::ceil( ( 480 / scale - 24 ) / step );
    }
    std::vector<cv::Rect> objects;
    timeWindows( state, windows, [&] { cascade.detectMultiScale( mat, objects, scaleStep, 0 ); } );
}

} // namespace vde_benching
