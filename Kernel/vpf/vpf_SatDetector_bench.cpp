#include <benchmark/benchmark.h>

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/objdetect.hpp>
#undef int64
#undef uint64

#include "vpf_lib.h"
#include "vpf_SatDetector.h"
#include "vpf_testing.h"

#include <ctime>
#include <sstream>

// Time for a million windows of a scan for faces over a whole picture: from 24 pixels on, each scale 1.1 times the one
// before. Both judge windows by the same pairs of rectangles, as many as the argument says, and reject all of them
// thereafter.

static constexpr float scaleStep = 1.1f;

static std::vector<std::vector<vpf_Rect>> rectangles( int32 countA )
{
    uint32 state = 1;
    const auto random = [&state]( int32 countA )
    { return int32( ( ( state = state * 1664525 + 1013904223 ) >> 8 ) % uint32( countA ) ); };
    std::vector<std::vector<vpf_Rect>> features;
    for( int32 i = 0; i < countA; ++i )
    {
        const int32 width = 2 * ( 1 + random( 8 ) ), height = 2 + random( 12 );
        const int32 x = random( 24 - width ), y = random( 24 - height );
        features.push_back( { { x, y, width, height, -1 }, { x, y, width / 2, height, 2 } } );
    }
    return features;
}

template<class Scan>
static void timeWindows( benchmark::State& state, double windowsA, const Scan& scanA )
{
    for( auto _ : state )
    {
        const std::clock_t start = std::clock(); // of the processor: others may be using it too
        scanA();
        state.SetIterationTime( double( std::clock() - start ) / CLOCKS_PER_SEC / windowsA * 1e6 );
    }
}

static void ScanWindow( benchmark::State& state )
{
    vpf_initLib();
    const eim_ByteImage image = eim_testing::picture( 640, 480 );
    const int32 weaks = int32( state.range( 0 ) );
    vpf_RectFeature feature( 24, 24, 16 );
    for( const auto& rects : rectangles( weaks ) )
        feature.add( rects, -8, std::vector<float>( 16, 0 ),
                     feature.weakCount() + 1 < weaks ? vpf_RectFeature::NO_STAGE_END : 1 );

    vpf_SatSettings settings;
    settings.feature = feature;
    settings.scaleStep = scaleStep;
    settings.borderWidth = settings.borderHeight = 0;
    vpf_SatDetector detector;
    detector.setSettings( settings );

    vpf_SatScanner scanner;
    scanner.scaleStep = scaleStep;
    scanner.maxScale = -1;
    double windows = 0;
    scanner.assign( image, {} );
    do
        windows += scanner.scanArea();
    while( scanner.nextScale() );
    vde_DetInfoArr infos;
    timeWindows( state, windows, [&] { detector.process( image, infos ); } );
}

static std::string cascadeXml( int32 countA )
{
    std::ostringstream weaks, features;
    int32 index = 0;
    for( const auto& rects : rectangles( countA ) )
    {
        weaks << "<_><internalNodes>0 -1 " << index++ << " 0.</internalNodes><leafValues>0. 0.</leafValues></_>";
        features << "<_><rects>";
        for( const vpf_Rect& rect : rects )
            features << "<_>" << rect.x << " " << rect.y << " " << rect.width << " " << rect.height << " "
                     << rect.weight << ".</_>";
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

static void ScanWindow_OpenCV( benchmark::State& state )
{
    cv::setNumThreads( 1 );
    eim_ByteImage image = eim_testing::picture( 640, 480 );
    const cv::Mat mat( 480, 640, CV_8UC1, image.data() );
    const cv::FileStorage file( cascadeXml( int32( state.range( 0 ) ) ),
                                cv::FileStorage::READ | cv::FileStorage::MEMORY );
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
BENCHMARK( ScanWindow )->Arg( 3 )->Arg( 10 )->Arg( 40 )->Iterations( 5 )->UseManualTime();
BENCHMARK( ScanWindow_OpenCV )->Arg( 3 )->Arg( 10 )->Arg( 40 )->Iterations( 5 )->UseManualTime();
