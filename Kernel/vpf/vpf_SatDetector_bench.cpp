/*
 * Times the detector on a 640 x 480 picture with features of growing length, next to an OpenCV
 * scan with the same arguments.
 */
#include "vde_scanBenching.h"
#include "vpf_lib.h"
#include "vpf_SatDetector.h"
#include "vpf_testing.h"

using namespace vde_benching;

static void ScanWindow( benchmark::State& state )
{
    vpf_initLib();
    const eim_ByteImage image = eim_testing::picture( 640, 480 );
    vpf_RectFeature feature( 24, 24, 16 );
    const std::vector<Halves> features = halves( state.range( 0 ) );
    // The weights -1 for the whole and 2 for its left half add up to left minus right. Only the
    // last pair ends a stage.
    for( const Halves& half : features )
        feature.add(
            { { half.x, half.y, half.width, half.height, -1 }, { half.x, half.y, half.width / 2, half.height, 2 } }, -8,
            std::vector<float>( 16, 0 ), &half == &features.back() ? 1 : vpf_RectFeature::NO_STAGE_END );

    vpf_SatSettings settings;
    settings.feature = feature;
    settings.scaleStep = scaleStep;
    settings.borderWidth = settings.borderHeight = 0;
    vpf_SatDetector detector;
    detector.setSettings( settings );

    // This scanner just counts the windows of all scales, outside the timed part. Its step and
    // region must match the detector's, or the count given to timeWindows is wrong.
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
