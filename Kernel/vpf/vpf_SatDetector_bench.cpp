#include "vde_scanBenching.h"
#include "vpf_lib.h"
#include "vpf_SatDetector.h"
#include "vpf_testing.h"

using namespace vde_benching;

static void ScanWindow( benchmark::State& state )
{
    vpf_initLib();
    const eim_ByteImage image = eim_testing::picture( 640, 480 );
    const int32 weaks = int32( state.range( 0 ) );
    vpf_RectFeature feature( 24, 24, 16 );
    for( const Halves& half : halves( weaks ) )
        feature.add(
            { { half.x, half.y, half.width, half.height, -1 }, { half.x, half.y, half.width / 2, half.height, 2 } }, -8,
            std::vector<float>( 16, 0 ), feature.weakCount() + 1 < weaks ? vpf_RectFeature::NO_STAGE_END : 1 );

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
BENCHMARK( ScanWindow )->Arg( 3 )->Arg( 10 )->Arg( 40 )->Iterations( 5 )->UseManualTime();
BENCHMARK( scanByOpenCV )
    ->Name( "ScanWindow_OpenCV" )
    ->Arg( 3 )
    ->Arg( 10 )
    ->Arg( 40 )
    ->Iterations( 5 )
    ->UseManualTime();
